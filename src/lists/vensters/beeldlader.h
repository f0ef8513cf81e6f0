#pragma once
#include <QCache>
#include <QImage>
#include <QObject>
#include <QThreadPool>
#include <functional>
#include <memory>

// How large a picture is as it is shown, from the head of its file; empty when it can't be told.
QSize beeldmaat(const QString& pad);

// Decodes pictures on worker threads, at the size in which they are shown and turned as the camera says, and keeps the
// latest ones in a cache of bounded size. The application object owns it; it is used from the main thread. Its workers
// read only picture files, never the tree.
class Beeldlader : public QObject
{
public:
    using Ontvanger = std::function<void(const QImage&)>; // a null image: the file can't be shown
    using Verzoek = std::shared_ptr<Ontvanger>;           // letting go of it cancels the request

    static Beeldlader& instantie();
    ~Beeldlader() override;

    // The receiver is called on the main thread: at once when the picture is in the cache.
    [[nodiscard]] Verzoek laad(const QString& pad, QSize hoogstens, Ontvanger ontvanger);

private:
    explicit Beeldlader(QObject* ouder);

    QCache<QString, QImage> cache; // costs in kilobytes
    QThreadPool werkers;
};
