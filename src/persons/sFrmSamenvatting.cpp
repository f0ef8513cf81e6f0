#include "sFrmSamenvatting.h"
#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "dates/clsDatum.h"
#include "lists/vensters/lijstbeelden.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "vensters/zweefsamenvatting.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
QString vertaald(const char16_t* text)
{
    return ClsVertaler::vertaal(QString::fromUtf16(text));
}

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
        const unsigned geslacht = std::min(p.persoon.geslachtGet(), 2u);
        uit += u"<p style=\"font-size:%1pt;font-weight:bold\"><img src=\"idx:%2\"> %3</p>"_s
                   .arg(NsStyle::lettertype(NsStyle::geefLettergrootte() * 1.2).pointSizeF())
                   .arg(4 + geslacht)
                   .arg(TFrmSamenvatting::naamVan(p.persoon).toHtmlEscaped());
    }

    // A row for each event of which something is known.
    void levensdata()
    {
        const ClsPersoon& persoon = p.persoon;
        static constexpr const char16_t* lijkbezorging[] = {u"Gecremeerd", u"Begraven", u"Wetenschap", u"Vermist",
                                                            u"Begraven"};
        uit += u"<table cellspacing=\"0\" cellpadding=\"0\">"_s;
        if (const QString roepnaam = Database->voornamen.leesTekst(persoon.roepnaamGet());
            roepnaam != Database->voornamen.leesTekst(persoon.voornaamGet()))
            rij(u"Roepnaam", roepnaam);
        rij(persoon.levenloosGeborenGet() ? u"Levenloos geboren" : u"Geboren",
            gebeurtenis(persoon.geboortedatumGet(), persoon.geboorteplaatsGet()));
        rij(u"Gedoopt", gebeurtenis(persoon.doopdatumGet(), persoon.doopplaatsGet()));
        const QString overleden = gebeurtenis(persoon.overlijdensdatumGet(), persoon.overlijdensplaatsGet());
        const QString begraven = gebeurtenis(persoon.begrafenisdatumGet(), persoon.begrafenisplaatsGet());
        rij(u"Overleden", overleden.isEmpty() && begraven.isEmpty() && persoon.overledenGet()
                              ? vertaald(u"datum onbekend")
                              : overleden);
        rij(lijkbezorging[std::min(persoon.begrafenistypeGet(), 4u)], begraven);
        QString leeftijd = Database->leeftijdTekst(persoon, false);
        if (!leeftijd.isEmpty() && leeftijd.back().isDigit())
            leeftijd += u' ' + vertaald(u"jaar");
        rij(u"Leeftijd", leeftijd);
        uit += u"</table>"_s;
    }

    static QString gebeurtenis(std::uint32_t datum, std::uint32_t plaats)
    {
        QStringList delen;
        if (datum)
            delen << ClsDatum(datum).datumNaarTekst();
        if (plaats)
            delen << Database->plaatsen.leesTekst(plaats);
        return delen.join(u' ');
    }

    void rij(const char16_t* label, const QString& text)
    {
        if (!text.isEmpty())
            uit += u"<tr><td>"_s + gekleurd(Kleur::zachteTekst, vertaald(label).toHtmlEscaped()) +
                   u"&nbsp;&nbsp;&nbsp;</td><td>"_s + text.toHtmlEscaped() + u"</td></tr>"_s;
    }

    void tussenkop(const QString& text)
    {
        uit += u"<p style=\"margin-top:%1px\"><b>"_s.arg(NsStyle::schaal(7)) + text.toHtmlEscaped() + u"</b></p>"_s;
    }

    void lijst(const QString& titel, Familielijst soort, int van, int tot)
    {
        tussenkop(titel);
        for (int i = van; i < tot; ++i)
            uit += u"<p>"_s + p.rijtekst(soort, i) + u"</p>"_s;
    }

    void notitie()
    {
        constexpr int lengte = 240;
        QString text = p.veldTekst(u"_NOTE").simplified();
        if (text.isEmpty())
            return;
        if (text.size() > lengte) {
            const auto einde = text.lastIndexOf(u' ', lengte);
            text = text.left(einde > lengte / 2 ? einde : lengte) + u"..."_s;
        }
        tussenkop(vertaald(u"Notitie"));
        uit += u"<p>"_s + text.toHtmlEscaped() + u"</p>"_s;
    }

    ClsPersoonHoofdvenster& p;
    QString uit;
};

// Shows the pictures that the texts of the lists name by number.
class Tekstvak : public QTextBrowser
{
public:
    using QTextBrowser::QTextBrowser;
    QVariant loadResource(int soort, const QUrl& naam) override
    {
        if (soort != QTextDocument::ImageResource || naam.scheme() != u"idx"_s)
            return {};
        const int maat = fontMetrics().ascent();
        return lijstbeeld(naam.path().toInt()).pixmap(QSize(maat, maat), devicePixelRatioF());
    }
};
} // namespace

TFrmSamenvatting::TFrmSamenvatting(QWidget* eigenaar, bool apart)
    : ClsVensterbasis(eigenaar, apart ? Rand::sizeable : Rand::geen), apart(apart), Tekst(new Tekstvak(this))
{
    setObjectName(u"FrmSamenvatting"_s);
    if (apart) {
        setWindowFlags(Qt::Tool);
        zetVenstersoort(eVenstersoort::samenvatting);
    } else {
        // It comes and goes with the mouse: never in the way of the window in which the user works.
        setWindowFlags(Qt::ToolTip);
        Tekst->setAttribute(Qt::WA_TransparentForMouseEvents);
        Tekst->setFocusPolicy(Qt::NoFocus);
    }
    auto* indeling = new QVBoxLayout(this);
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
    const QString naam = Database->naamVanPersoon(persoon, 3, 1, false);
    return naam.isEmpty() ? vertaald(u"Onbekend") : naam;
}

void TFrmSamenvatting::vulSamenvatting(int x, int y, std::uint32_t persoonId)
{
    getoond = persoonId;
    vernieuw();
    if (!getoond)
        return;
    const QScreen* scherm = QGuiApplication::screenAt({x, y});
    pasMaatAan((scherm ? scherm : QGuiApplication::primaryScreen())->availableGeometry(), {x, y});
    show();
}

void TFrmSamenvatting::vernieuw()
{
    if (Database && getoond) {
        ClsPersoonHoofdvenster persoon(getoond);
        getoond = persoon.persoon.idGet();
        if (getoond) {
            setWindowTitle(naamVan(persoon.persoon));
            Tekst->document()->setDocumentMargin(NsStyle::schaal(8));
            Tekst->setHtml(Samenvattingstekst(persoon).html());
            return;
        }
    }
    getoond = 0;
    close();
}

// As large as the text, and whole on the screen. When it doesn't fit at the right of the mouse it goes to its left.
void TFrmSamenvatting::pasMaatAan(const QRect& scherm, QPoint plaats)
{
    QTextDocument* document = Tekst->document();
    document->setTextWidth(-1);
    const int breedte = std::clamp(int(std::ceil(document->idealWidth())), NsStyle::schaal(180),
                                   std::min(NsStyle::schaal(380), scherm.width() / 2));
    document->setTextWidth(breedte);
    const QSize maat(breedte + 2, std::min(int(std::ceil(document->size().height())) + 2, scherm.height()));
    zetClientmaat(maat);
    if (plaats.x() + maat.width() > scherm.right())
        plaats.rx() -= 2 * naastMuis + maat.width();
    move(std::max(plaats.x(), scherm.left()),
         std::max(std::min(plaats.y(), scherm.bottom() + 1 - maat.height()), scherm.top()));
}

void TFrmSamenvatting::FormClose(Sluitactie& actie)
{
    if (apart)
        actie = Sluitactie::geefVrij;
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
    if (apart || !getoond) {
        ClsVensterbasis::mousePressEvent(gebeurtenis);
        return;
    }
    hide();
    (new TFrmSamenvatting(parentWidget()))->vulSamenvatting(x(), y(), getoond);
}
