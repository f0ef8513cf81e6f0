#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <QPointer>
#include <cstdint>

class ClsPersoon;
class QTextBrowser;

// Who somebody is, at one glance: names, life dates, parents, partners and children, and the first lines of the note.
// One instance is shared and shows the person under the mouse while Ctrl is held (see vensters/zweefsamenvatting.h).
// The others are windows of their own, which stay until the user closes them and then free themselves.
class TFrmSamenvatting : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmSamenvatting(QWidget* eigenaar, bool apart = true);

    static constexpr int naastMuis = 10; // pixels right of and below it

    // Shows the person at this point of the screen, or as near to it as the window is whole on the screen.
    void vulSamenvatting(int x, int y, std::uint32_t persoonId);
    void vernieuw(); // the tree has changed; without its person the window closes
    std::uint32_t persoonId() const { return id; }
    // In a window of its own, while the user goes on where he is.
    static void toonBlijvend(QWidget* eigenaar, QPoint plaats, std::uint32_t persoonId);
    static QString naamVan(const ClsPersoon& persoon);

    QString titelbegin; // stands before the name in the caption

protected:
    void FormClose(Sluitactie& actie) override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;
    void mousePressEvent(QMouseEvent* gebeurtenis) override;

private:
    void toonTekst(const QString& html);
    void zetOpPlaats(const QRect& scherm, QPoint plaats);

    const bool apart;
    std::uint32_t id = 0; // 0: shows nobody
    QSize tekstmaat;
    QTextBrowser* Tekst;
};

inline QPointer<TFrmSamenvatting> FrmSamenvatting; // the shared one, made at start-up
