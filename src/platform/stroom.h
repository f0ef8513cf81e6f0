#pragma once
#include <QByteArray>
#include <QString>

// Streams of bytes. A file opened for reading refuses writers, one opened for writing refuses everybody else; this
// holds between processes and inside one. Opening raises EInGebruik then, and EBestandsfout for every other reason.
// A disk that can't be read raises too; fewer bytes than asked mean that the file ends there. Short writes tell their
// count.
class Stroom
{
public:
    virtual ~Stroom() = default;
    virtual qint64 lees(void* doel, qint64 aantal) = 0;
    virtual qint64 schrijf(const void* bron, qint64 aantal) = 0;
    virtual qint64 zoek(qint64 positie) = 0; // from the start; answers the position reached
    virtual qint64 positie() const = 0;
    virtual qint64 grootte() const = 0;
    virtual void zetGrootte(qint64 grootte) = 0;
    virtual QString naam() const = 0; // for messages
    // Whoever has written calls this or `naarSchijf` at the end: some network disks say only then that they are full.
    // Raises when the disk refuses.
    virtual void rondAf() {}

    qint64 naarEinde() { return zoek(grootte()); }
    // Copies the whole source from its first byte, whatever its position; raises when not all of it arrives.
    void kopieerVan(Stroom& bron);
    void leesPrecies(void* doel, qint64 aantal);          // raises when fewer bytes are left
    void schrijfPrecies(const void* bron, qint64 aantal); // raises when the disk takes fewer
};

class Bestandsstroom : public Stroom
{
public:
    enum Wijze {
        lezen,     // others may read
        schrijven, // the file exists; others may not open it
        maken,     // new or emptied; others may not open it
        alleen,    // reading without sharing
        eigen      // as `maken`, under a name that the program thought up: a link in its way goes, not what it leads to
    };
    Bestandsstroom(const QString& pad, Wijze wijze);
    ~Bestandsstroom() override;
    Bestandsstroom(const Bestandsstroom&) = delete;
    Bestandsstroom& operator=(const Bestandsstroom&) = delete;

    qint64 lees(void* doel, qint64 aantal) override;
    qint64 schrijf(const void* bron, qint64 aantal) override;
    qint64 zoek(qint64 positie) override;
    qint64 positie() const override;
    qint64 grootte() const override;
    void zetGrootte(qint64 grootte) override;
    QString naam() const override { return pad; }
    void rondAf() override;

    void beginNaarSchijf(); // without waiting: several files together take hardly longer than one
    void naarSchijf();      // returns when the disk has it; raises when it refuses
    int handle() const { return fd; }

private:
    QString pad;
    int fd = -1;
};

class Geheugenstroom : public Stroom
{
public:
    qint64 lees(void* doel, qint64 aantal) override;
    qint64 schrijf(const void* bron, qint64 aantal) override;
    qint64 zoek(qint64 positie) override;
    qint64 positie() const override { return plaats; }
    qint64 grootte() const override { return inhoud.size(); }
    void zetGrootte(qint64 grootte) override;
    QString naam() const override { return QStringLiteral("het geheugen"); }

    void laadUitBestand(const QString& pad);    // all or nothing
    void bewaarNaarBestand(const QString& pad); // through vervangBestand
    const QByteArray& bytes() const { return inhoud; }
    QByteArray& bytes() { return inhoud; }

private:
    QByteArray inhoud;
    qint64 plaats = 0;
};
