/*
 * Shows a person's stored match result in three places: the fields and tree of a page, a small
 * button beside the name, and the links in grid cells. All of them read the match record from the
 * tree on each call and send no request themselves. The button keeps the person and the number of
 * its last `toon`, because its mouse events come later and need them. Button and grids share the
 * one hint window, and hide it again through the same helper.
 */
#include "online/sCmpOnline.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "online/matchteksten.h"
#include "online/onlineGegevens.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/sFrmHint.h"
#include "ui_sCmpOnline.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
constexpr int knipperMilliseconden = 750;
constexpr QColor groen(0, 207, 0), lichtgroen(192, 220, 192), grijs(153, 153, 153);

QTreeWidgetItem* tak(QTreeWidgetItem* onder, const QString& text)
{
    // The new item appends itself to its parent, which owns it from then on.
    return new QTreeWidgetItem(onder, {text});
}

QTreeWidgetItem* lijsttak(QTreeWidgetItem* wortel, const char16_t* naam, int score)
{
    // Gives "All (score: 85)". The number is filled into the last piece only, so a translation is
    // not searched for a place marker.
    return tak(wortel, vertaald(naam) + u" ("_s + vertaald(u"score") + u": %1)"_s.arg(score));
}

void statustak(QTreeWidgetItem* lijst, const char16_t* status, int aantal, bool toon)
{
    if (toon)
        tak(lijst, vertaald(status) + u": %1"_s.arg(aantal));
}

struct Matchlijst {
    const char16_t* naam;
    eMatchType type;
    int score, bevestigd, onbevestigd, afgewezen;
};

// Builds one root with a branch for all matches and one for each kind that has any. The caller
// clears the list first, as this only adds to it.
void vulResultaat(QTreeWidget* lijst, const ClsDatabase& boom, const ClsMyHeritageMatchRecord& m)
{
    auto* wortel = tak(lijst->invisibleRootItem(), u"Matches (minimal confidence: %1)"_s.arg(m.matchConfidence));
    auto* alle = lijsttak(wortel, u"All", m.alleScore);
    // The number is the sum of both kinds, while the total in the record decides whether the line
    // appears.
    statustak(alle, u"Confirmed", m.recordBevestigd + m.smartBevestigd, m.alleBevestigd != 0);
    statustak(alle, u"Pending", m.recordOnbevestigd + m.smartOnbevestigd, m.alleOnbevestigd != 0);
    statustak(alle, u"Rejected", m.recordAfgewezen + m.smartAfgewezen, m.alleAfgewezen != 0);
    const Matchlijst delen[] = {
        {u"Record matches", mtRecordMatches, m.recordScore, m.recordBevestigd, m.recordOnbevestigd, m.recordAfgewezen},
        {u"Smart matches", mtSmartMatches, m.smartScore, m.smartBevestigd, m.smartOnbevestigd, m.smartAfgewezen}};
    for (const Matchlijst& deel : delen) {
        if (!deel.bevestigd && !deel.onbevestigd && !deel.afgewezen)
            continue;
        auto* onder = lijsttak(wortel, deel.naam, deel.score);
        statustak(onder, u"Confirmed", deel.bevestigd, deel.bevestigd != 0);
        statustak(onder, u"Pending", deel.onbevestigd, deel.onbevestigd != 0);
        statustak(onder, u"Rejected", deel.afgewezen, deel.afgewezen != 0);
        const auto gegevens = boom.leesValueAdds(m, deel.type);
        // The branch is made only when there are details; when it is null, the loop below has
        // nothing to go through.
        auto* details = gegevens.empty() ? nullptr : tak(onder, vertaald(u"Details"));
        for (const ClsMyHeritageValueAddRecord& gegeven : gegevens)
            tak(details, vertaald(gegeven.geefModifier() == 0 ? u"nieuw" : u"aanvulling") + u' ' +
                             valueAddSoortTekst(gegeven.geefSoort()));
    }
    lijst->expandAll();
}

// Beside the mouse, and without taking the focus from the field in which the user is typing.
void toonResultaathint(const QString& text, int afstand)
{
    if (!FrmHint || text.isEmpty())
        return;
    // The offset keeps the corner of the hint clear of the mouse pointer.
    const QPoint plaats = QCursor::pos() + QPoint(afstand, afstand);
    // Qt looks at this attribute when the window is shown, so it must be set before the call. It
    // is cleared afterwards because the hint window is a shared one.
    FrmHint->setAttribute(Qt::WA_ShowWithoutActivating);
    FrmHint->toonHint(plaats.x(), plaats.y(), {}, QString(text).remove(u'\r').trimmed());
    FrmHint->setAttribute(Qt::WA_ShowWithoutActivating, false);
}

void verbergResultaathint()
{
    if (FrmHint)
        FrmHint->hide();
}

void gridAnkerKlik(const QString& anker)
{
    if (!Database)
        return;
    // A text that is no number gives 0 and goes on as an address: "1234" opens the match page of
    // person 1234, "foto.jpg" a file.
    if (const std::uint32_t persoonId = anker.toUInt())
        return openOnlineZoekresultaat(*Database, Database->leesMatchRecord(persoonId, dienstMyHeritage));
    const QUrl adres(anker);
    // What is not a full web address is looked up as a file among the material.
    buitenwereld().open(isWebadres(adres) ? adres : QUrl::fromLocalFile(materiaalpad(anker)));
}
} // namespace

TCmpOnline::TCmpOnline(QWidget* ouder) : QWidget(ouder), ui(new Ui::CmpOnline)
{
    ui->setupUi(this);
    ui->ButVuskoMatch->setIcon(pictogram("herberekenen"));
    ui->ListResult->viewport()->setAutoFillBackground(false); // the page behind it is seen
}

// Defaulted here, where the Ui class is complete; the unique_ptr in the header could not delete it
// there.
TCmpOnline::~TCmpOnline() = default;

QToolButton* TCmpOnline::matchknop() const
{
    return ui->ButVuskoMatch;
}

void TCmpOnline::toon(const ClsDatabase& boom, std::uint32_t persoonId)
{
    const ClsPersoon persoon = boom.geefPersoon(persoonId);
    const ClsMyHeritageMatchRecord match = boom.leesMatchRecord(persoonId, dienstMyHeritage);
    const auto waarheid = [](unsigned vlag) { return vlag ? u"true"_s : u"false"_s; };
    ui->EdtVuskoStatus->setText(boom.matchUrls.leesTekst(match.geefUrlPrefixId()) + geefVerzoekId(match));
    // Shows the start of a long address instead of its end.
    ui->EdtVuskoStatus->setCursorPosition(0);
    ui->EdtRequestId->setText(geefVerzoekId(match));
    ui->EdtCall->setText(geefStempelGewijzigd(match).alsTekst());
    ui->EdtCallNext->setText(geefStempelNieuw(match).alsTekst());
    ui->LblMatchesValue->setText(QString::number(persoon.geefOnlineMatchstatus()));
    ui->LblSearchedValue->setText(waarheid(persoon.onlineGezochtGet()));
    ui->LblErrorValue->setText(waarheid(persoon.heeftOnlineFout()));
    ui->LblWaitValue->setText(waarheid(persoon.onlineVlagGet()));
    // Also empties the tree for a person without matches, who would otherwise keep the result of
    // the previous one.
    ui->ListResult->clear();
    if (match.aantal() != 0)
        vulResultaat(ui->ListResult, boom, match);
}

Resultaatknop::Resultaatknop(QWidget* ouder) : QToolButton(ouder)
{
    setObjectName(u"ButOnlineResult"_s);
    // A click leaves the focus in the field where the user is typing.
    setFocusPolicy(Qt::NoFocus);
    hide();
    TimerVusko.setInterval(knipperMilliseconden);
    // Blinks by swapping the question mark for an empty text. The size was fixed in `toon`, so the
    // button doesn't shrink along with it.
    connect(&TimerVusko, &QTimer::timeout, this, [this] { setText(text().isEmpty() ? u"?"_s : QString()); });
}

void Resultaatknop::toon(const ClsDatabase* boom, std::uint32_t persoonId)
{
    const bool aan = boom && onlineServerStatus != osUitgeschakeld;
    // Without a tree, or with the service switched off, an empty record takes the place of the
    // stored one and nothing waits.
    const auto match = aan ? boom->leesMatchRecord(persoonId, dienstMyHeritage) : ClsMyHeritageMatchRecord();
    const bool wacht = aan && boom->positieInOnlineWachtrij(persoonId) != 0;
    // Stored before the early return below, as the hint needs the new person also when the
    // blinking just goes on.
    persoon = persoonId;
    aantal = match.aantal();
    // A stored result with 0 matches is shown too; its date tells it from a person who was not
    // asked for.
    setVisible(wacht || match.wijzigingsdatum != 0);
    if (wacht && TimerVusko.isActive())
        return; // it blinks on in its own rhythm
    if (wacht)
        TimerVusko.start();
    else
        TimerVusko.stop();
    // Three looks follow from this: a bold question mark while waiting, a bold underlined number
    // on green as a link, and a plain grey 0.
    const bool isLink = !wacht && aantal != 0;
    setText(wacht ? u"?"_s : QString::number(aantal));
    // Starts from the parent's font, so the button follows a change of it.
    QFont letter = parentWidget()->font();
    letter.setBold(wacht || isLink);
    letter.setUnderline(isLink);
    setFont(letter);
    QPalette kleuren = palette();
    // These two roles are the ones that `paintEvent` draws with.
    kleuren.setColor(QPalette::Button, isLink ? groen : lichtgroen);
    kleuren.setColor(QPalette::ButtonText, isLink ? QColor(Qt::black) : grijs);
    setPalette(kleuren);
    setCursor(isLink ? Qt::PointingHandCursor : Qt::ArrowCursor);
    // Measured after the text and the font are set, as both decide the width.
    setFixedSize(fontMetrics().horizontalAdvance(text()) + 10, fontMetrics().height() + 2);
}

void Resultaatknop::paintEvent(QPaintEvent*)
{
    // Draws just a filled rectangle and the text, without the frame that the style gives a tool
    // button.
    QPainter tekenaar(this);
    tekenaar.fillRect(rect(), palette().button());
    tekenaar.setPen(palette().color(QPalette::ButtonText));
    tekenaar.drawText(rect(), Qt::AlignCenter, text());
}

void Resultaatknop::enterEvent(QEnterEvent*)
{
    // While a person waits again, the number of the earlier result still counts here, so its hint
    // stays available.
    if (Database && aantal != 0 && isActiveWindow())
        toonResultaathint(onlineZoekresultaatTekst(*Database, persoon, true), 10);
}

void Resultaatknop::leaveEvent(QEvent*)
{
    verbergResultaathint();
}

void metMatchlinks(Rooster* rooster)
{
    // With the grid as context, the connection ends when the grid is destroyed.
    QObject::connect(rooster, &Rooster::ankerGeklikt, rooster,
                     veilig("gridAnkerKlik", [](int, int, const QString& anker) { gridAnkerKlik(anker); }));
    QObject::connect(rooster, &Rooster::ankerAangewezen, rooster,
                     veilig("gridAnkerBinnen", [rooster](const QString& anker) {
                         // Done first, so that the hint of the previous link also goes when the
                         // new one has nothing to show.
                         verbergResultaathint();
                         const std::uint32_t id = anker.toUInt();
                         if (Database && rooster->isActiveWindow() && Database->geefPersoon(id).geefOnlineMatchstatus())
                             toonResultaathint(onlineZoekresultaatTekst(*Database, id, false), 15);
                     }));
}
