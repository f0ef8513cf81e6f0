#pragma once
#include <QObject>
#include <functional>

class QDropEvent;
class QKeyEvent;
class QWidget;

// The user changed the text of this field, a line or a memo, since the program put it there or stored it.
bool isGetypt(const QWidget* veld);
void zetGetypt(QWidget* veld, bool getypt);

// A field holds what was typed, or what was there. Escape in a field that was changed puts back what was there.
//
// A field can also refuse texts: what is no date, no time or no number. Whoever leaves it with such a text is told so,
// is back in the field with the text selected, and nothing else happens. When he leaves it once more with that same
// text, what was there comes back, and he goes on. So a refused text lives only while the user is in its field, and
// nobody else ever meets one.
//
//     new Veldwacht(ui->EdtDatum, leesGetypteDatum);
class Veldwacht : public QObject
{
    Q_OBJECT
public:
    // Raises EConvertError for a text that the field refuses.
    using Keuring = std::function<void(const QString&)>;
    // What was there is what the user found in the field, unless `erStond` knows better.
    explicit Veldwacht(QWidget* veld, Keuring keuring, std::function<QString()> erStond = {});

    // The first step of whatever leaves a field without moving the focus, as a command does. Raises EConvertError when
    // the user is to stay in his field.
    static void verlaat(const QWidget* venster = nullptr); // only a field of this window

    // The same for a button that a key presses; true: the user has been told.
    static bool houdtTegen(const QWidget* knop);
    // Sees the keys and the mouse before the program does; true: they go no further.
    static bool vooraf(QWidget* ontvanger, QEvent* gebeurtenis);

Q_SIGNALS:
    void verlaten(); // the user has gone on, and not just to a menu, a dialog or another program

private:
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    QString inhoud() const;
    bool isGewijzigd() const;
    void zetTerug();
    QString bezwaar();
    void haalTerug();
    bool raakFocusKwijt();
    static bool isTegengehoudenSleep(QWidget* ontvanger, QDropEvent* sleep);
    bool isEscape(const QKeyEvent* toets);
    QString bezwaarTegenKlik(const QWidget* elders);

    QWidget* const veld;
    const Keuring keuring;
    const std::function<QString()> erStond;
    QString gevonden;  // when the user came into the field
    QString geweigerd; // as he has been told
};
