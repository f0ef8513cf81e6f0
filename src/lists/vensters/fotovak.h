#pragma once
#include "beeldlader.h"
#include <QDateTime>
#include <QIcon>
#include <QWidget>

// Shows one media file, centred and in proportion: a picture, the icon of another kind of file, or in red why it can't.
// A double click opens the file, a click with Shift tells its path, one with Ctrl hands it to its own program. Nothing
// is decoded until the widget is painted.
class Fotovak : public QWidget
{
    Q_OBJECT
public:
    explicit Fotovak(QWidget* ouder = nullptr);

    // A path as the tree stores it; empty for nothing. A photo opens in the viewer, all else in its own program.
    void toon(const QString& opgeslagen, bool isFoto);
    void open();
    void zetLegeTekst(const QString& text) { legeTekst = text; } // in grey, while there is no file
    const QImage& beeld() const { return geladen; }              // null until it is decoded
    QString melding() const;                                     // empty while nothing is wrong

Q_SIGNALS:
    void leegDubbelGeklikt();

protected:
    void paintEvent(QPaintEvent* gebeurtenis) override;
    void mouseReleaseEvent(QMouseEvent* gebeurtenis) override;
    void mouseDoubleClickEvent(QMouseEvent* gebeurtenis) override;

private:
    void vraagBeeld();
    void meld(const QString& logregel);

    QString opgeslagenPad, pad, legeTekst;
    QDateTime gewijzigd;
    bool inViewer = false, mislukt = false;
    QImage geladen;
    QIcon bestandsicoon;
    QSize gevraagd;
    Beeldlader::Verzoek verzoek;
};
