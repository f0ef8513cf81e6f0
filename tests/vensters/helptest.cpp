// The pages of resources/help: complete, with links that lead somewhere and examples that do what they say.
#include "hulp/persoonvenster.h"
#include "hulp/sjabloonfamilie.h"
#include "services/vensters/clsKwistelHelp.h"
#include "templates/sjabloontokens.h"

namespace
{
QString lees(const QString& pad)
{
    // An EXPECT, as an ASSERT can't be used in a function that returns a value. A file that
    // doesn't open fails the test and gives an empty text.
    QFile bestand(pad);
    EXPECT_TRUE(bestand.open(QIODevice::ReadOnly)) << qPrintable(pad);
    return QString::fromUtf8(bestand.readAll());
}

// The first group of every match.
QStringList vind(const QString& patroon, const QString& tekst)
{
    QStringList gevonden;
    // The option lets a dot match a line break too, which the examples of several lines need.
    // Patterns with .* therefore use the lazy form, or one match would run on to the last closing
    // tag.
    for (auto i = QRegularExpression(patroon, QRegularExpression::DotMatchesEverythingOption).globalMatch(tekst);
         i.hasNext();)
        gevonden << i.next().captured(1);
    return gevonden;
}

QStringList ankers(const QString& pagina)
{
    // The raw string ends on its own word, re, because the pattern itself holds a bracket followed
    // by a quote.
    return vind(uR"re(<a name="([^"]+)")re"_s, lees(u":/help/"_s + pagina));
}

QString zonderEntiteiten(QString html)
{
    // The ampersand goes last. Otherwise "&amp;lt;" would first become "&lt;" and then "<", while
    // the reader sees "&lt;".
    return html.replace(u"&lt;"_s, u"<"_s).replace(u"&gt;"_s, u">"_s).replace(u"&amp;"_s, u"&"_s);
}

QTextBrowser& helpvenster()
{
    // The cast to a reference throws when the help window is of another type, so a test can't go
    // on with a null pointer.
    return dynamic_cast<QTextBrowser&>(*ClsKwistelHelp::instantie().venster());
}

// The first line of text that the reader sees.
QString bovenaan()
{
    // Pending events come first, so that the page has been laid out and scrolled before a point
    // near its top left corner is looked up.
    QCoreApplication::processEvents();
    return helpvenster().cursorForPosition({30, 8}).block().text();
}

struct Helppaginas : Persoonvenster {
    // The help object is shared by all tests. Closing its window keeps the page of one test from
    // being there in the next.
    ~Helppaginas() override { ClsKwistelHelp::sluit(); }
};
} // namespace

// Some windows choose their topic while they run, so this reads the source: the forms, and the code that sets a topic.
TEST_F(Helppaginas, EveryContextHasOneTopic)
{
    const QStringList onderwerpen = ankers(u"Kwistel.html"_s);
    int gezien = 0;
    for (QDirIterator i(QDir::cleanPath(testgegevens() + u"../../src"_s), {u"*.ui"_s, u"*.cpp"_s}, QDir::Files,
                        QDirIterator::Subdirectories);
         i.hasNext();) {
        const QString bron = lees(i.next());
        if (!bron.contains(u"\"HelpContext\""))
            continue;
        // In a form the number stands in an element after the property name. In code each separate
        // number of eight digits counts, in a file that mentions HelpContext.
        const bool formulier = i.fileName().endsWith(u".ui");
        for (const QString& context :
             vind(formulier ? uR"("HelpContext"[^>]*>\s*<number>(\d+))"_s : uR"(\b(\d{8})\b)"_s, bron)) {
            EXPECT_EQ(onderwerpen.count(context), 1) << qPrintable(context + u" in "_s + i.fileName());
            ++gezien;
        }
    }
    // With a wrong folder the loop would find nothing and the test would pass without a single
    // check.
    EXPECT_GT(gezien, 50);
}

TEST_F(Helppaginas, EveryTokenHasALineAndNoneIsMadeUp)
{
    const QString pagina = lees(u":/help/tokens.html"_s);
    const QString koppen = zonderEntiteiten(vind(u"<tr><td[^>]*><code>(.*?)</code>"_s, pagina).join(u' '));
    const QString token = uR"(\b(_[A-Z0-9]+))"_s;
    const QStringList beschreven = vind(token, koppen);
    QStringList bestaand;
    for (const ClsSjabloonIdentifier& woord : ClsSjabloonTokens::tabel()) {
        bestaand << woord.naam;
        // A token with an underscore has to match as a whole, so a longer one that begins the same
        // is not enough. Other words are only searched for as text in the headings.
        EXPECT_TRUE(woord.naam.startsWith(u'_') ? beschreven.contains(woord.naam) : koppen.contains(woord.naam))
            << qPrintable(woord.naam);
    }
    // The other way round: each token named on either page has to be in the table.
    for (const QString& genoemd : vind(token, pagina + lees(u":/help/sjabloontaal.html"_s)))
        EXPECT_TRUE(bestaand.contains(genoemd)) << qPrintable(genoemd);
}

TEST_F(Helppaginas, EveryLinkLeadsToItsPlace)
{
    // Brings up the help window, which helpvenster() needs from here on.
    ClsKwistelHelp::instantie().toonHelp(0);
    const QStringList paginas = QDir(u":/help"_s).entryList({u"*.html"_s});
    ASSERT_FALSE(paginas.isEmpty());
    for (const QString& pagina : paginas) {
        QStringList links = vind(uR"re(<a [^>]*href="([^"]+)")re"_s, lees(u":/help/"_s + pagina));
        // Each anchor needs a link on its own page, so duplicates are removed only after this
        // check.
        for (const QString& anker : ankers(pagina))
            EXPECT_TRUE(links.contains(u'#' + anker)) << qPrintable(anker) << " is not in the contents";
        links.removeDuplicates();
        for (const QString& link : links) {
            SCOPED_TRACE(qPrintable(pagina + u": "_s + link));
            // The previous link has led away. Each one starts from its own page again, as a
            // relative link is resolved against that page.
            helpvenster().setSource(QUrl(u"qrc:/help/"_s + pagina));
            // Sent as the browser does after a click, so the program's own handling of links is
            // tested.
            Q_EMIT helpvenster().anchorClicked(QUrl(link));
            const QUrl doel = helpvenster().source();
            EXPECT_EQ(doel, QUrl(u"qrc:/help/"_s + pagina).resolved(QUrl(link)));
            EXPECT_TRUE(paginas.contains(doel.fileName()));
            EXPECT_TRUE(!doel.hasFragment() || ankers(doel.fileName()).contains(doel.fragment()));
        }
    }
}

TEST_F(Helppaginas, EveryMenuPathExists)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850); }));
    // simplified() turns line breaks into single spaces, so a path that is broken over two lines
    // in the page still matches.
    const QStringList paden = vind(u"<b>([^<]*›[^<]*)</b>"_s, lees(u":/help/Kwistel.html"_s).simplified());
    EXPECT_GT(paden.size(), 20);
    for (const QString& pad : paden) {
        QList<QAction*> keuzes = venster->findChild<QMenuBar*>()->actions();
        for (const QString& stap : pad.split(u" › "_s)) {
            const auto keuze = std::find_if(keuzes.cbegin(), keuzes.cend(), [&](const QAction* regel) {
                // The menu text "Opslaan &als..." is "Opslaan als" in the help.
                return regel->text().remove(u'&').remove(u"..."_s).trimmed() == stap;
            });
            if (keuze == keuzes.cend()) {
                ADD_FAILURE() << qPrintable(stap + u" in "_s + pad);
                // The steps after a missing one have no menu to be looked up in.
                break;
            }
            // A command without a submenu leaves an empty list, so a path that goes on behind it
            // fails at its next step.
            keuzes = (*keuze)->menu() ? (*keuze)->menu()->actions() : QList<QAction*>();
        }
    }
}
TEST(Helpvoorbeelden, GiveWhatThePageSays)
{
    const QString pagina = zonderEntiteiten(lees(u":/help/sjabloontaal.html"_s));
    const QStringList voorbeelden = vind(uR"(<pre class="voorbeeld">(.*?)</pre>)"_s, pagina),
                      uitkomsten = vind(uR"(<pre class="uitkomst">(.*?)</pre>)"_s, pagina);
    ASSERT_FALSE(voorbeelden.isEmpty());
    // Example and result belong together by their position, so the numbers must be equal before
    // they are compared in pairs.
    ASSERT_EQ(voorbeelden.size(), uitkomsten.size());
    Sjabloonfamilie familie;
    for (qsizetype i = 0; i < voorbeelden.size(); ++i) {
        QString uitkomst = familie.draai(voorbeelden[i]);
        // Text that an example writes to files counts as its result too, after what it returned.
        for (const QString& naam : familie.bestanden())
            uitkomst += familie.bestand(naam);
        EXPECT_EQ(uitkomst.remove(u'\r').trimmed().toStdString(), uitkomsten[i].toStdString());
    }
}

TEST_F(Helppaginas, F1ShowsTheTopicOfThePlaceWhereTheUserWorks)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850); }));
    // The topic depends on the widget with the focus, so the window is shown and made active
    // before the focus is set and the action is triggered.
    const auto helpBij = [&](const char* naam) {
        veld(naam)->window()->show();
        QApplication::setActiveWindow(veld(naam)->window());
        veld(naam)->setFocus();
        venster->actie("ActHelp")->trigger();
        return bovenaan().toStdString();
    };
    EXPECT_EQ(helpBij("_BIRTSOUR"), "Tabblad Geboorte Inhoud");
    EXPECT_EQ(helpBij("GrdPersonen"), "De personenlijst Inhoud");
    EXPECT_EQ(helpBij("_SURN"), "Kwistel Help");
    EXPECT_EQ(helpBij("FrmVensters"), "De lijst van vensters Inhoud");

    ClsKwistelHelp::instantie().toonHelp(60000000);
    EXPECT_TRUE(bovenaan().startsWith(u"Verwantschap"));
    // The call before has scrolled down to a topic, so a value of 0 shows that the page really
    // went back to its top.
    ClsKwistelHelp::instantie().toonHelp(7);
    EXPECT_EQ(helpvenster().verticalScrollBar()->value(), 0) << "an unknown topic gives the contents";
}
