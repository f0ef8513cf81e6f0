// The template that the report wizard writes, and the web site that comes from it.
#include "reports/wizard/wizardsjabloon.h"
#include "hulp/rapportproef.h"

using namespace Qt::StringLiterals;

namespace
{
struct Wizardsjabloon : testing::Test, Rapportproef {
    Wizardsjabloon()
    {
        keuzes.naam = u"Website"_s;
        keuzes.map = NsKwistelFolder::geefWizardFolder();
    }
    // Returns an empty string for a file that cannot be opened, so a missing page and an empty one
    // look the same to the callers.
    static QString lees(const QString& pad)
    {
        QFile in(pad);
        return in.open(QIODevice::ReadOnly) ? QString::fromUtf8(in.readAll()) : QString();
    }
    static void zetStuk(int nummer, const QByteArray& inhoud)
    {
        // The destructor of QFile flushes and closes, so the piece is on disk when this returns.
        QFile uit(NsKwistelFolder::geefSjablonenWizardFolder() + u"sj%1.dat"_s.arg(nummer));
        ASSERT_TRUE(uit.open(QIODevice::WriteOnly));
        uit.write(inhoud);
    }
    QString sjabloon()
    {
        meldingscript().verwacht(u"Rapportbeschrijving is klaar"_s);
        NsWizardRapport::genereerRapportbeschrijving(keuzes);
        return lees(NsWizardRapport::sjabloonpad(keuzes.naam));
    }
    // Makes the site anew, follows every link from its first page, and answers the pages reached.
    QMap<QString, QString> website()
    {
        sjabloon();
        // Pages of an earlier run have to go first: the template writes with "ifNewer" and
        // "ifNotExist", so an index.html left behind would not be made again.
        QDir(keuzes.map).removeRecursively();
        draaiBestand(NsWizardRapport::sjabloonpad(keuzes.naam));
        EXPECT_EQ(loop->rapportResultaatbestand, u"index.html"_s);
        QMap<QString, QString> paginas;
        // A page goes into paginas before its links are looked at, so a link to itself or back to
        // an earlier page isn't queued again and the loop ends.
        for (QStringList open{u"index.html"_s}; !open.isEmpty();) {
            const QString naam = open.takeLast(), pagina = paginas[naam] = lees(keuzes.map + naam);
            EXPECT_FALSE(pagina.contains(u"&lt;")) << "markup as text in " << naam.toStdString();
            // Splits a link into file and anchor: href="p3.html#x" gives p3.html and x. In
            // href="#x" the file part is empty and the anchor has to be on the page itself.
            for (const auto& link : QRegularExpression("href=\"([^\"#]*)#?([^\"]*)").globalMatch(pagina)) {
                const QString doel = link.capturedLength(1) ? link.captured(1) : naam, inhoud = lees(keuzes.map + doel);
                EXPECT_FALSE(inhoud.isEmpty()) << link.captured().toStdString();
                EXPECT_TRUE(!link.capturedLength(2) || inhoud.contains(u"id=\"%1\""_s.arg(link.captured(2))));
                if (!paginas.contains(doel) && !open.contains(doel))
                    open << doel;
            }
        }
        // Equal numbers mean that no page or style sheet was written that the first page doesn't
        // lead to.
        EXPECT_EQ(paginas.size(), QDir(keuzes.map).entryList({u"*.html"_s, u"*.css"_s}, QDir::Files).size());
        return paginas;
    }
    static QString pagina(Id wie) { return u"p%1.html"_s.arg(wie); }

    static constexpr int vastePaginas = 4; // index, names, about, and the style sheet
    // Keeps its values from one call of website() to the next, so changes within a test add up.
    Wizardkeuzes keuzes;
};

TEST_F(Wizardsjabloon, DeStukkenKomenInHunSectiesMetDeKeuzesIngevuld)
{
    // With its number as content, a piece shows where it lands in the expected text: 7, 5, 1, 4, 6
    // in that order, and 2, 3 and 8 not at all with these choices.
    for (int nummer = 1; nummer <= 8; ++nummer)
        zetStuk(nummer, "<" + QByteArray::number(nummer) + ">");
    keuzes.naam = u"Website.html"_s;
    EXPECT_EQ(sjabloon(),
              u"[?\n_METAPATH( \"Wizard/\", \"g\" )\n\n?]<7>"
              "[?\n_FILEMODE( \".html\", \"ifNewer\" )\n_FILENAME( \"naam.html\" )\n?]_FILENAME\n[?<5>?]"
              "[?\n_FILEMODE( \".html\", \"ifNewer\" )\n?]_SETBEGI( MOEDERSET ).[?\n_FILENAME( _METALINK )\n"
              "_WRITBEGI<1>_WRITEND\n?]_SETEND\n\n[?\n?]"
              "[?\n_FILEMODE( \".html\", \"ifNewer\" )\n_FILENAME( \"start.html\" )\n?]_FILENAME\n[?<4>?]"
              "[?\n_FILEMODE( \".html\", \"ifNotExist\" )\n_FILENAME( \"index.html\" )\n?]_FILENAME\n[?<6>?]"_s);
    EXPECT_TRUE(QFile::exists(NsKwistelFolder::geefInvoegtoepassingenFolder() + u"Website.ksj"_s));

    const QByteArray langWoord(5000, 'a');
    // Codes are filled in even when glued to other text, so 1_WIZFONTSIZE becomes 110pt. A longer
    // name such as _WIZFONT2 and the lower case _wizfont are left alone, and _WIZSORT2 becomes
    // nothing, hence the two spaces in a row.
    zetStuk(7, "é_WIZBEREIK _WIZSORT2 _WIZ_LINK_KLEUR _WIZ_ACTIVE_KLEUR _WIZTBKLEUR _WIZFONT2 _wizfont 1_WIZFONTSIZE " +
                   langWoord + " _WIZPAR1");
    // Without a folder no _METAPATH block precedes piece 7, so the text before the first "[?" is
    // that piece.
    keuzes.map.clear();
    keuzes.bereik = Wizardkeuzes::Bereik::deel;
    keuzes.voorgeslacht = keuzes.letterindex = true;
    keuzes.lijn = Wizardkeuzes::Lijn::vrouwen;
    keuzes.letters = 2;
    EXPECT_EQ(sjabloon().section(u"[?"_s, 0, 0),
              u"é_FAMITREE,_FEMA  #0000FF #000099 #FFFF99 _WIZFONT2 _wizfont 110pt %1 2"_s.arg(QString(langWoord)));
}

TEST_F(Wizardsjabloon, EenOntbrekendStukLaatHetVorigeSjabloonStaan)
{
    const QString vorige = sjabloon();
    // Piece 4 comes after 7, 5 and 1 in the template, so its absence must not leave half a new
    // template or a damaged old one.
    QFile::remove(NsKwistelFolder::geefSjablonenWizardFolder() + u"sj4.dat"_s);
    for (const QString& naam : {u"Website"_s, u"Nieuw"_s}) {
        keuzes.naam = naam;
        meldingscript().verwacht(u"Rapportagewizard-bestand sj4.dat ontbreekt"_s);
        meldingscript().verwacht(u"Fouten tijdens genereren rapportbeschrijving"_s);
        NsWizardRapport::genereerRapportbeschrijving(keuzes);
    }
    EXPECT_EQ(lees(NsWizardRapport::sjabloonpad(u"Website"_s)), vorige);
    EXPECT_FALSE(QFile::exists(NsWizardRapport::sjabloonpad(u"Nieuw"_s)));
}

TEST_F(Wizardsjabloon, ElkeIndexGeeftEenWebsiteWaarinAlleLinksKloppen)
{
    // Somebody without a surname comes first in the list of names. With her the tree has nine
    // persons, hence nine pages on top of the fixed ones.
    boom.persoon("Zoë", "");
    auto paginas = website();
    EXPECT_EQ(paginas.size(), vastePaginas + 9);
    EXPECT_TRUE(leesbaar(paginas[u"naam.html"_s]).contains(u"\nZoë\nBakker, Ans (geb. 1822)\nSmit, Mia (geb. 1860)\n"));
    EXPECT_TRUE(paginas[pagina(jan)].contains(u"<a href=\"%1\">Els Vos</a>"_s.arg(pagina(els))));
    EXPECT_TRUE(paginas[u"stijl.css"_s].contains(u"background: #FFFFCC; color: #000000; font-family: \"Tahoma\""));

    keuzes.achternaamindex = true;
    EXPECT_EQ(leesbaar(website()[u"index.html"_s]).section(u'\n', 1),
              u"Zonder achternaam\nBakker\nSmit\nVos\nVries\n"_s);
    keuzes.letterindex = true;
    EXPECT_EQ(leesbaar(website()[u"index.html"_s]).section(u'\n', 1),
              u"… B S V\n…\nZonder achternaam\nB\nBakker\nS\nSmit\nV\nVos\nVries\n"_s);
}

TEST_F(Wizardsjabloon, DeGendexIndexNoemtWieGepubliceerdMagWorden)
{
    // website() empties the folder first, so the text read here is from this run, and empty when
    // no gendex.txt was written.
    const auto index = [&] {
        website();
        return lees(keuzes.map + u"gendex.txt"_s);
    };
    EXPECT_TRUE(index().isEmpty());
    PreferencesReport.Gendex = true;
    wijzig(piet, [&](ClsPersoon& p) {
        // The prefix d' is written against the name between slashes and left out of the surname in
        // capitals; the empty parts of the place drop out.
        p.tussenvoegselSet(boom->tussenvoegsels.voegTekstToe(u"d'"_s, false));
        p.geboorteplaatsSet(boom->plaatsen.voegTekstToe(u"Leiden,,,Nederland"_s, false));
        p.overledenSet(true);
        // The qualifier sits above the lower 26 bits of the date value. With day 0, month 3 and
        // 1871 it gives ABT MAR 1871.
        p.overlijdensdatumSet(ClsDatum(0, 3, 1871).waarde() | std::uint32_t(dnOmstreeks) << 26);
    });
    // Counted back from today, so she is a young child whenever the test is run.
    const Id jong = boom.persoon("Saartje", "Geheim", gsVrouw, ClsDatum(ClsDatum::vandaag()).jaartal() - 5);
    const QString allen = index();
    EXPECT_EQ(allen.count(u'\n'), 9) << allen.toStdString();
    EXPECT_TRUE(
        allen.contains(u"p%1.html|VRIES|Piet /d'Vries/|1 JAN 1820|Leiden, Nederland|ABT MAR 1871||\n"_s.arg(piet)));

    privacy = pfsToepassen;
    PreferencesPrivacy.Active = PreferencesPrivacy.PublishText = true;
    for (const bool alleenNaam : {false, true}) {
        PreferencesPrivacy.PublishNothing = false;
        PreferencesPrivacy.PublishName = alleenNaam;
        const QString openbaar = index();
        EXPECT_TRUE(openbaar.contains(u"Piet"));
        EXPECT_FALSE(openbaar.contains(pagina(jong)));
    }
}

TEST_F(Wizardsjabloon, WieBuitenHetBereikValtOfVerborgenIsKrijgtGeenPagina)
{
    keuzes.bereik = Wizardkeuzes::Bereik::deel;
    auto paginas = website();
    EXPECT_EQ(paginas.size(), vastePaginas + 4);
    EXPECT_TRUE(paginas[pagina(jan)].contains(u"Els Vos"));

    wijzig(jan, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(true); });
    privacy = pfsToepassen;
    PreferencesPrivacy.Active = true;
    // Run directly, because website() would demand an index page, while the current person is now
    // hidden.
    draaiBestand(NsWizardRapport::sjabloonpad(keuzes.naam), false);
    EXPECT_TRUE(log.contains(u"Huidige persoon niet geldig ivm privacy"));

    keuzes.bereik = Wizardkeuzes::Bereik::volledig;
    paginas = website();
    // The whole tree doesn't need the current person: eight persons less Jan give seven pages.
    EXPECT_EQ(paginas.size(), vastePaginas + 7);
    for (const QString& inhoud : paginas)
        EXPECT_FALSE(inhoud.contains(u"Jan"));
}
} // namespace
