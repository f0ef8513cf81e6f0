/*
 * Shows a short summary of one person, either in a window that comes and goes with the mouse or in
 * a separate one that stays. vulSamenvatting stores the id and calls vernieuw, which loads the
 * person, has Samenvattingstekst write the HTML and passes it to toonTekst. That lays out the text
 * and leaves its size in tekstmaat, which zetOpPlaats needs, so the text must come before the
 * placing. An id of 0 means that there is nobody to show. A visible window also renews itself on
 * the signal persoonGetoond.
 */
#include "sFrmSamenvatting.h"
#include "clsPersoonHoofdvenster.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "dates/clsDatum.h"
#include "lists/vensters/lijstbeelden.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "vensters/zweefsamenvatting.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The html goes in as it is, so a caller with plain text escapes it first.
QString gekleurd(const QColor& kleur, const QString& html)
{
    return u"<span style=\"color:%1\">"_s.arg(kleur.name()) + html + u"</span>"_s;
}

// The text of the window, in the order in which people ask: who, when and where, whose child, with whom, which
// children.
class Samenvattingstekst
{
public:
    explicit Samenvattingstekst(ClsPersoonHoofdvenster& persoon) : p(persoon) {}

    QString html()
    {
        uit.clear();
        kop();
        levensdata();
        if (!p.ouders.isLeeg())
            lijst(vertaald(u"Ouders"), Familielijst::ouders, 0, p.ouders.aantal());
        for (int i = 0; i < p.partners.aantal(); ++i) {
            // partnerTekst speaks of the chosen partner, so the choice comes first. Afterwards the
            // last partner remains chosen, which is why vernieuw passes a model of its own and not
            // that of the main window.
            p.kiesPartner(i);
            lijst(p.partnerTekst(), Familielijst::partners, i, i + 1);
        }
        if (!p.kinderen.isLeeg())
            lijst(vertaald(u"Kinderen") + u" (%1)"_s.arg(p.kinderen.aantal()), Familielijst::kinderen, 0,
                  p.kinderen.aantal());
        notitie();
        return uit;
    }

private:
    void kop()
    {
        QString leeftijd = Database->leeftijdTekst(p.persoon, false);
        // Only a bare number still needs its unit: "43" becomes "43 jaar", while a text that ends
        // in a letter stays as it is.
        if (!leeftijd.isEmpty() && leeftijd.back().isDigit())
            leeftijd += u' ' + vertaald(u"jaar");
        // The picture is addressed as idx: with its number, the name under which toonTekst
        // registers it. A sex above 2 is shown as 2.
        uit += u"<p><span style=\"font-size:%1pt\"><b>"_s.arg(
                   NsStyle::lettertype(NsStyle::geefLettergrootte() * 1.2).pointSizeF()) +
               u"<img src=\"idx:%1\" style=\"vertical-align:middle\"> "_s.arg(lbGeslacht +
                                                                              std::min(p.persoon.geslachtGet(), 2u)) +
               TFrmSamenvatting::naamVan(p.persoon).toHtmlEscaped() + u"</b></span>&nbsp; "_s +
               gekleurd(Kleur::zachteTekst, leeftijd.toHtmlEscaped()) + u"</p>"_s;
    }

    // A row for each event of which something is known.
    void levensdata()
    {
        const ClsPersoon& persoon = p.persoon;
        static constexpr const char16_t* lijkbezorging[] = {u"Gecremeerd", u"Begraven", u"Wetenschap", u"Vermist",
                                                            u"Begraven"};
        uit += u"<table cellspacing=\"0\" cellpadding=\"%1\">"_s.arg(NsStyle::schaal(1));
        // The call name gets a row only if it differs from the first names.
        if (const QString roepnaam = Database->voornamen.leesTekst(persoon.roepnaamGet());
            roepnaam != Database->voornamen.leesTekst(persoon.voornaamGet()))
            rij(u"Roepnaam", roepnaam);
        rij(persoon.levenloosGeborenGet() ? u"Levenloos geboren" : u"Geboren",
            gebeurtenis(persoon.geboortedatumGet(), persoon.geboorteplaatsGet()));
        rij(u"Gedoopt", gebeurtenis(persoon.doopdatumGet(), persoon.doopplaatsGet()));
        const QString overleden = gebeurtenis(persoon.overlijdensdatumGet(), persoon.overlijdensplaatsGet());
        const QString begraven = gebeurtenis(persoon.begrafenisdatumGet(), persoon.begrafenisplaatsGet());
        // "datum onbekend" appears only when the person is marked as deceased and neither death
        // nor burial has a date or place. If only the burial is known, the row Overleden is left
        // out and the burial speaks for itself.
        rij(u"Overleden", overleden.isEmpty() && begraven.isEmpty() && persoon.overledenGet()
                              ? vertaald(u"datum onbekend")
                              : overleden);
        rij(lijkbezorging[std::min<unsigned>(persoon.begrafenistypeGet(), btOnbekend)], begraven);
        uit += u"</table>"_s;
    }

    // A 0 means unknown. Joining the parts that exist avoids a loose space when only the date or
    // only the place is known.
    static QString gebeurtenis(std::uint32_t datum, std::uint32_t plaats)
    {
        QStringList delen;
        if (datum)
            delen << ClsDatum(datum).datumNaarTekst();
        if (plaats)
            delen << Database->plaatsen.leesTekst(plaats);
        return delen.join(u' ');
    }

    // Leaves out an empty value, so callers needn't test for it. Label and text are escaped here
    // and must arrive as plain text.
    void rij(const char16_t* label, const QString& text)
    {
        if (!text.isEmpty())
            uit += u"<tr><td>"_s + gekleurd(Kleur::zachteTekst, vertaald(label).toHtmlEscaped()) +
                   u"&nbsp;&nbsp;&nbsp;</td><td>"_s + text.toHtmlEscaped() + u"</td></tr>"_s;
    }

    void tussenkop(const QString& text)
    {
        uit += u"<table width=\"100%\" cellspacing=\"0\" cellpadding=\"%1\" bgcolor=\"%2\" style=\"margin-top:%3px\">"
               u"<tr><td><b>"_s.arg(NsStyle::schaal(2))
                   .arg(Kleur::kop.name())
                   .arg(NsStyle::schaal(5)) +
               text.toHtmlEscaped() + u"</b></td></tr></table>"_s;
    }

    // Shows the rows from van up to but not including tot, so i and i + 1 put a single partner
    // under a heading of its own.
    void lijst(const QString& titel, Familielijst soort, int van, int tot)
    {
        tussenkop(titel);
        for (int i = van; i < tot; ++i)
            uit += u"<p style=\"margin-left:%1px;text-indent:-%1px\">"_s.arg(NsStyle::schaal(24)) +
                   p.rijtekst(soort, i) + u"</p>"_s;
    }

    void notitie()
    {
        constexpr int lengte = 240;
        QString text = p.veldTekst(u"_NOTE").simplified();
        if (text.isEmpty())
            return;
        if (text.size() > lengte) {
            // Cuts at the last space up to position 240, unless that would lose half or more. A
            // space at 236 gives 236 characters; with the last one at 90, or none (-1), the cut
            // falls at 240 in the middle of a word.
            const auto einde = text.lastIndexOf(u' ', lengte);
            text = text.left(einde > lengte / 2 ? einde : lengte) + u"..."_s;
        }
        tussenkop(vertaald(u"Notitie"));
        uit += u"<p>"_s + text.toHtmlEscaped() + u"</p>"_s;
    }

    ClsPersoonHoofdvenster& p;
    QString uit;
};
} // namespace

TFrmSamenvatting::TFrmSamenvatting(QWidget* eigenaar, bool apart)
    : ClsVensterbasis(eigenaar, apart ? Rand::sizeable : Rand::geen), apart(apart), Tekst(new QTextBrowser(this))
{
    setObjectName(u"FrmSamenvatting"_s);
    setProperty("HelpContext", 10030000);
    // A hidden window needs no refresh, since vulSamenvatting loads the person again before it is
    // shown.
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this, veilig("TFrmSamenvatting::vernieuw", [this] {
        if (isVisible())
            vernieuw();
    }));
    if (apart) {
        setWindowFlags(Qt::Tool);
        zetVenstersoort(eVenstersoort::samenvatting);
    } else {
        // It comes and goes with the mouse: never in the way of the window in which the user works.
        setWindowFlags(Qt::ToolTip);
        // Mouse presses pass through the text to the window itself, where mousePressEvent turns
        // them into a window that stays.
        Tekst->setAttribute(Qt::WA_TransparentForMouseEvents);
        Tekst->setFocusPolicy(Qt::NoFocus);
        // It is as large as its text. A bar that was there for the former one would break lines, and stay for those.
        Tekst->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    }
    auto* indeling = new QVBoxLayout(this);
    // One pixel of the window's own colour remains around the text and serves as its border.
    const int rand = apart ? 0 : 1;
    indeling->setContentsMargins(rand, rand, rand, rand);
    indeling->addWidget(Tekst);
    QPalette palet = palette();
    palet.setColor(QPalette::Window, Kleur::veldlijn);
    setPalette(palet);
    palet = Tekst->palette();
    palet.setColor(QPalette::Base, Kleur::paneel);
    Tekst->setPalette(palet);
    Tekst->setObjectName(u"Tekst"_s);
    Tekst->setFrameShape(QFrame::NoFrame);
    Tekst->setMinimumSize(1, 1);
    Tekst->setOpenLinks(false);
    Tekst->setTextInteractionFlags(Qt::TextSelectableByMouse | Qt::TextSelectableByKeyboard);
    werkAf();
    if (!apart)
        new Zweefsamenvatting(this);
}

QString TFrmSamenvatting::naamVan(const ClsPersoon& persoon)
{
    const QString naam = Database->naamVanPersoon(persoon);
    return naam.isEmpty() ? vertaald(u"Onbekend") : naam;
}

void TFrmSamenvatting::toonBlijvend(QWidget* eigenaar, QPoint plaats, std::uint32_t persoonId)
{
    // Nobody keeps this pointer: the window is freed on closing, or by vernieuw if the person
    // doesn't exist.
    auto* venster = new TFrmSamenvatting(eigenaar);
    venster->setAttribute(Qt::WA_ShowWithoutActivating);
    venster->vulSamenvatting(plaats.x(), plaats.y(), persoonId);
}

void TFrmSamenvatting::vulSamenvatting(int x, int y, std::uint32_t persoonId)
{
    id = persoonId;
    vernieuw();
    // vernieuw resets id to 0 when there is nothing to show, so it has to be tested after that
    // call.
    if (id == 0)
        return;
    const QScreen* scherm = QGuiApplication::screenAt({x, y});
    // screenAt returns null for a point outside the screens; then the primary screen is used.
    zetOpPlaats((scherm ? scherm : QGuiApplication::primaryScreen())->availableGeometry(), {x, y});
    show();
}

void TFrmSamenvatting::vernieuw()
{
    if (Database && id) {
        ClsPersoonHoofdvenster persoon(id);
        // The id is taken back from the loaded model, so a person who has since been deleted
        // yields 0.
        id = persoon.persoon.idGet();
        if (id) {
            const QString naam = titelbegin + naamVan(persoon.persoon); // behind it the tree may stand
            if (windowTitle() != naam && !windowTitle().startsWith(naam + u" - "_s))
                setWindowTitle(naam);
            toonTekst(Samenvattingstekst(persoon).html());
            return;
        }
    }
    id = 0;
    // deleteLater acts only when control is back in the event loop, so vulSamenvatting can still
    // read id after this call.
    if (apart && !isVisible())
        deleteLater();
    close();
}

void TFrmSamenvatting::toonTekst(const QString& html)
{
    auto* document = new QTextDocument(Tekst);
    const int letter = fontMetrics().ascent();
    // The pictures are registered before the layout, so that they count in its measurements. They
    // are as high as the ascent of the font.
    for (int beeld = 0; beeld <= hoogsteLijstbeeld; ++beeld)
        if (const QIcon icoon = lijstbeeld(beeld); !icoon.isNull())
            document->addResource(QTextDocument::ImageResource, u"idx:%1"_s.arg(beeld),
                                  icoon.pixmap(QSize(letter, letter), devicePixelRatioF()));
    document->setDefaultFont(font());
    document->setDocumentMargin(NsStyle::schaal(8));
    // Qt applies a default style sheet only to HTML that is set afterwards.
    document->setDefaultStyleSheet(u"p { margin: %1px 0 }"_s.arg(NsStyle::schaal(2)));
    document->setHtml(html);
    // Before scaling, an ideal width of 120 becomes 200 and one of 600 becomes 420. The height is
    // measured only after the width is set, because the line breaks depend on it.
    const int breedte = std::clamp(int(std::ceil(document->idealWidth())), NsStyle::schaal(200), NsStyle::schaal(420));
    document->setTextWidth(breedte);
    tekstmaat = QSize(breedte, int(std::ceil(document->size().height())));
    Tekst->setDocument(document); // the old one goes
    Tekst->setAccessibleName(vertaald(u"Samenvatting"));
}

// As large as the text, and whole on the screen. When it doesn't fit at the right of the mouse it goes to its left.
void TFrmSamenvatting::zetOpPlaats(const QRect& scherm, QPoint plaats)
{
    const QSize rand = apart ? QSize(8, NsStyle::schaal(30)) : QSize(0, 0); // of the system, not known before it shows
    // Room for a scroll bar that turns out not to be needed: it would break the lines that fit without it.
    const QSize bij = apart ? QSize(style()->pixelMetric(QStyle::PM_ScrollBarExtent), 0) : QSize(2, 2);
    const QSize maat = (tekstmaat + bij).boundedTo(scherm.size() - rand);
    const QSize ruimte = maat + rand;
    zetClientmaat(maat);
    // With the mouse at m and the window at m + naastMuis, this gives m - naastMuis - width: the
    // same gap, now on the left.
    if (plaats.x() + ruimte.width() > scherm.right())
        plaats.rx() -= 2 * naastMuis + ruimte.width();
    // QRect::bottom() is the last row within the screen, hence the + 1. The top is applied last,
    // so it wins when the window is too high.
    move(std::max(plaats.x(), scherm.left()),
         std::max(std::min(plaats.y(), scherm.bottom() + 1 - ruimte.height()), scherm.top()));
}

void TFrmSamenvatting::FormClose(Sluitactie& actie)
{
    if (!apart)
        return;
    actie = Sluitactie::geefVrij;
    // Only when this window was active does its parent get the focus; otherwise closing would take
    // it from the window in use.
    if (isActiveWindow() && !programmaSluit)
        parentWidget()->activateWindow(); // the user goes on where he came from
}

void TFrmSamenvatting::FormKeyDown(QKeyEvent* gebeurtenis)
{
    if (gebeurtenis->matches(QKeySequence::Cancel)) {
        gebeurtenis->accept();
        close();
    }
}

// A click keeps it.
void TFrmSamenvatting::mousePressEvent(QMouseEvent* gebeurtenis)
{
    ClsVensterbasis::mousePressEvent(gebeurtenis);
    // A separate window already stays, and without a person there is nothing to keep.
    if (apart || id == 0)
        return;
    // The mouse window is only hidden, so it can serve again; a new window takes over its place
    // and person.
    hide();
    toonBlijvend(parentWidget(), pos(), id);
}
