#pragma once
#include <QString>
#include <exception>

// The program's one exception: a Dutch text that can be shown to the user. Whoever starts an operation catches it at
// the top; none may leave a Qt event handler (see vensters/veilig.h).
class Exception : public std::exception
{
public:
    explicit Exception(QString text) : Message(std::move(text)), utf8(Message.toUtf8()) {}
    const char* what() const noexcept override { return utf8.constData(); }

    QString Message;

private:
    QByteArray utf8;
};

// A text that should have been a number and is not.
class EConvertError : public Exception
{
public:
    using Exception::Exception;
};

// A file, folder or disk that refuses.
class EBestandsfout : public Exception
{
public:
    using Exception::Exception;
};

// Somebody else has the file, in this program or in another.
class EInGebruik : public EBestandsfout
{
public:
    using EBestandsfout::EBestandsfout;
};
