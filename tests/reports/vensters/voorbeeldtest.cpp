/*
 * Shows pages in the preview and checks what they may do and how they leave the program: jumps to
 * persons, requests to a local server, saving, opening in a browser and printing. A test usually
 * opens a report or file, calls `wachtOpPagina` to wait for the load, and then clicks with
 * `klikTot` until an effect is seen. That order is required, because `wachtOpPagina` sets the
 * `browser` that `klikTot` clicks in. Dialogs block their caller, so a zero timer set beforehand
 * fills them in. The last test drives the engine directly with a printer that counts pages.
 */
#include "hulp/persoonvenster.h"
#include "hulp/proefbestanden.h"
#include "hulp/wachten.h"
#include "lists/clsRapportIntern.h"
#include "platform/vensters/tussenprinter.h"
#include "platform/vensters/webweergave.h"
#include "platform/webmotor/iWebmotor.h"
#include "reports/sFrmPreview.h"
#include <QLibrary>
#include <QPrintDialog>
#include <QPrinter>
#include <QProgressDialog>
#include <QTcpServer>

// These tests show their pages in the real web engine.
namespace
{
// The tree has two persons, so that a jump from one to the other can be seen. Jan is the current
// person at the start, and `els` keeps the number of the other.
struct Voorbeeld : Persoonvenster {
    void SetUp() override
    {
        start(maakBoom([this](Testboom& boom) {
            boom.persoon(u"Jan"_s, u"Berg"_s);
            els = boom.persoon(u"Els"_s, u"Vos"_s, 0);
        }));
        venster->rapportenOpstarten();
    }
    // The preview that was just opened, once its page is there.
    TFrmPreview* wachtOpPagina()
    {
        // Without a preview value(0) gives null. That becomes an exception, because the ASSERT
        // macros cannot be used in a function that returns a value.
        auto* voorbeeld = venster->findChildren<TFrmPreview*>().value(0);
        if (!voorbeeld)
            throw std::logic_error("no preview was opened");
        browser = voorbeeld->findChild<Webweergave*>();
        bool geladen = false;
        // Ends the connection when this method returns. It is declared after `geladen` and so
        // destroyed before it; a later load in the same preview would otherwise write to a
        // variable that is gone.
        const QObject ontvanger;
        // A failed load does not undo an earlier success. Only loads after this point are seen, so
        // call this method right after opening the page.
        QObject::connect(browser, &Webweergave::geladen, &ontvanger, [&](bool gelukt) { geladen |= gelukt; });
        EXPECT_TRUE(wachtTot([&] { return geladen; }));
        return voorbeeld;
    }
    // A page takes clicks only when it has been drawn, which nothing reports.
    bool klikTot(const std::function<bool()>& gebeurd) const
    {
        // The wait grows with each attempt, from 250 ms to 5 seconds at the twentieth, so a fast
        // machine is done quickly and a slow one still gets its time.
        for (int poging = 1; poging <= 20; ++poging) {
            // The engine receives its input in an inner widget, reached through two focus proxies.
            // The point (40, 40) falls within the links, which the pages make 200 pixels high.
            QTest::mouseClick(browser->focusProxy()->focusProxy(), Qt::LeftButton, {}, {40, 40});
            if (wachtTot(gebeurd, 250 * poging))
                return true;
        }
        return false;
    }
    static void bewaarAls(TFrmPreview* voorbeeld, const QString& doel)
    {
        // Set before the key press, which does not return while the dialog is open. The dialog is
        // looked up as a child of the preview.
        QTimer::singleShot(0, [=] {
            auto* dialoog = voorbeeld->findChild<QFileDialog*>();
            dialoog->findChild<QLineEdit*>()->setText(doel);
            // QFileDialog makes accept() protected. Through the base class it is public, and the
            // virtual call still ends up in the file dialog.
            static_cast<QDialog*>(dialoog)->accept();
        });
        // A shortcut works only in the active window.
        QApplication::setActiveWindow(voorbeeld);
        QTest::keyClick(voorbeeld, Qt::Key_S, Qt::ControlModifier);
    }

    std::uint32_t els = 0;
    Webweergave* browser = nullptr;
};
} // namespace

TEST_F(Voorbeeld, EenInternOverzichtLeidtNaarEenPersoonEnDoetVerderNiets)
{
    // Nobody answers on this server. A connection that is waiting there would show that the page
    // had fetched something.
    QTcpServer netwerk;
    ASSERT_TRUE(netwerk.listen(QHostAddress::LocalHost));
    ClsRapportIntern(u"Proef"_s)
        .voegToe(
            uR"(<a href="[JUMP]%1" style="display:block;height:200px">Els</a><script>document.body.innerHTML=''</script>
            <img src="%2a"><link rel=stylesheet href="%2b"><iframe src="%2c"></iframe>
            <meta http-equiv=refresh content="0;url=%2d">)"_s.arg(els)
                .arg(u"http://127.0.0.1:%1/"_s.arg(netwerk.serverPort())));
    const QPointer<TFrmPreview> voorbeeld = wachtOpPagina();
    const QUrl pagina = browser->url();

    ASSERT_NE(wie(), els);
    EXPECT_TRUE(klikTot([&] { return wie() == els; }));
    EXPECT_EQ(browser->url(), pagina);
    EXPECT_FALSE(netwerk.hasPendingConnections());
    EXPECT_TRUE(testwereld().geopend.isEmpty());

    voorbeeld->close();
    // Deferred deletion otherwise waits for an event loop that the test does not return to. Only
    // then is the preview gone, and the folder of its page with it.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(voorbeeld);
    EXPECT_FALSE(QFileInfo(pagina.toLocalFile()).dir().exists());
}

TEST_F(Voorbeeld, EenRapportVanEenSjabloonLeidtNaarZijnPersoon)
{
    PreferencesPrivacy.Active = false;
    // In the page the link becomes [JUMP] followed by the number of the person the report is
    // about, which is Jan here.
    schrijfProefbestand(PreferencesReportPath.TextTreeRoot, R"(_FILEMODE("html","overwrite")_WRITBEGI
        <a style="display:block;height:200px" href="[&[JUMP&]]_CODEINTE">_SURN</a> _WRITEND)");
    const std::uint32_t jan = wie();
    venster->actie("ActOvzPRS")->trigger();
    TFrmPreview* voorbeeld = wachtOpPagina();
    // Move away first, or the jump back to Jan would change nothing and the click could not be
    // noticed.
    venster->gaNaarPersoon(els);
    ASSERT_NE(wie(), jan);
    EXPECT_TRUE(klikTot([&] { return wie() == jan; }));

    // The folder of the run goes with the preview, unless the user saved something there.
    const QString bewaard = QFileInfo(browser->url().toLocalFile()).path() + u"/bewaard.html"_s;
    bewaarAls(voorbeeld, bewaard);
    EXPECT_TRUE(wachtTot([&] { return QFile::exists(bewaard); }));
    voorbeeld->close();
    EXPECT_TRUE(QFile::exists(bewaard));
}

TEST_F(Voorbeeld, EenGeopendBestandBlijftStaanEnWeblinksVerlatenHetProgramma)
{
    // The name has an accent, a space, capitals in the extension and a #, which would start a
    // fragment if the path were pasted into an address without encoding.
    const QString bestand = schrijfProefbestand(testmap() + u"site/één #1.HTML"_s,
                                                "<a href='twee.html' style='display:block;height:200px'>2</a>");
    schrijfProefbestand(testmap() + u"site/twee.html"_s, "twee");
    venster->openBestand(bestand);
    TFrmPreview* voorbeeld = wachtOpPagina();
    const auto* terug = voorbeeld->findChild<QAction*>(u"ButBack"_s);
    EXPECT_FALSE(terug->isEnabled());
    // The back button becomes available only after a second page has been visited, so it proves
    // that the link to `twee.html` was followed.
    EXPECT_TRUE(klikTot([&] { return terug->isEnabled(); }));

    // The value tells whether the browser itself may go there. Only the first address is handed to
    // the outside, with its scheme in lower case as QUrl writes it; a jump without a number is
    // refused and opens nothing.
    const std::pair<QString, bool> binnen[] = {{u"HTTP://example.org/"_s, false},
                                               {u"https://example.org/"_s, true},
                                               {u"http://www.myheritage.nl/"_s, true},
                                               {u"file:///a/[JUMP]geen"_s, false}};
    for (const auto& [adres, verwacht] : binnen)
        EXPECT_EQ(browser->voorNavigatie(QUrl(adres), adres), verwacht) << adres.toStdString();
    EXPECT_EQ(testwereld().geopend, QStringList{u"http://example.org/"_s});

    voorbeeld->close();
    EXPECT_TRUE(QFile::exists(bestand));
    EXPECT_EQ(Database->stamboompad, pad);
}

// The sheets from elsewhere would hide the link, and the click then never arrives.
TEST_F(Voorbeeld, EenPaginaVanEenAnderKrijgtAlleenBestandenUitHaarEigenMap)
{
    QTcpServer netwerk;
    ASSERT_TRUE(netwerk.listen(QHostAddress::LocalHost));
    // Lies one level above the page. `koppeling.css` points to the same file from inside the
    // folder, so a check on the path alone would let it through.
    const QString buiten = schrijfProefbestand(testmap() + u"buiten.css"_s, "a{display:none!important}");
    // A subfolder of the page does count as its own. This sheet also gives the link the height
    // that `klikTot` needs.
    schrijfProefbestand(testmap() + u"post/stijl/eigen.css"_s, "a{display:block;height:200px}");
    schrijfProefbestand(testmap() + u"post/twee.html"_s, "twee");
    ASSERT_TRUE(QFile::link(buiten, testmap() + u"post/koppeling.css"_s));
    const QString pagina = uR"(<link rel=stylesheet href="stijl/eigen.css"><link rel=stylesheet href="../buiten.css">
        <link rel=stylesheet href="koppeling.css"><a href="twee.html">2</a>
        <script>document.body.innerHTML = '<img src="%1a">'; location = '%1b'</script>
        <img src="%1c"><iframe src="%1d"></iframe><meta http-equiv=refresh content="0;url=%1e">)"_s.arg(
        u"http://127.0.0.1:%1/"_s.arg(netwerk.serverPort()));
    venster->openBestand(schrijfProefbestand(testmap() + u"post/een.html"_s, pagina.toUtf8()));
    const auto* terug = wachtOpPagina()->findChild<QAction*>(u"ButBack"_s);
    EXPECT_TRUE(klikTot([&] { return terug->isEnabled(); }));
    EXPECT_FALSE(netwerk.hasPendingConnections());
    EXPECT_TRUE(testwereld().geopend.isEmpty());
}

TEST_F(Voorbeeld, EenRapportGaatHeelHetProgrammaUit)
{
    const QString pagina = schrijfProefbestand(testmap() + u"1/KwistelTmp.html"_s,
                                               "<p><a href=\"[JUMP]1\">Zoë</a> <img src=\"foto.jpg\">");
    schrijfProefbestand(testmap() + u"1/foto.jpg"_s);
    auto* voorbeeld = new TFrmPreview(venster.get());
    voorbeeld->toon(pagina, u"html"_s, true, true, false);
    voorbeeld->show();
    wachtOpPagina();

    const QDir doel(testmap() + u"bewaard"_s);
    // A photo with this name is already there, so the one from the report has to become
    // `foto_2.jpg`, with the reference in the page changed along with it. The jump link is dropped
    // but its text stays, and the name without an extension gets `.html`.
    schrijfProefbestand(doel.filePath(u"foto.jpg"_s), "een ander");
    bewaarAls(voorbeeld, doel.filePath(u"Łódź"_s));
    EXPECT_EQ(doel.entryList(QDir::Files), (QStringList{u"foto.jpg"_s, u"foto_2.jpg"_s, u"Łódź.html"_s}));
    EXPECT_EQ(leesProefbestand(doel.filePath(u"Łódź.html"_s)), u"<p>Zoë <img src=\"foto_2.jpg\">"_s);

    // A further page keeps its name, so the user decides.
    schrijfProefbestand(testmap() + u"1/twee.html"_s, "nieuw");
    schrijfProefbestand(doel.filePath(u"twee.html"_s), "oud");
    // With No nothing is saved, not even the page under its new name. With Yes both files are
    // written. `twee.html` appeared after the page had loaded, so saving looks in the folder at
    // that moment.
    for (const bool ja : {false, true}) {
        meldingscript().verwacht(u"twee.html"_s, ja ? IMeldingen::knopJa : IMeldingen::knopNee);
        bewaarAls(voorbeeld, doel.filePath(u"opnieuw.html"_s));
        EXPECT_EQ(QFile::exists(doel.filePath(u"opnieuw.html"_s)), ja);
        EXPECT_EQ(leesProefbestand(doel.filePath(u"twee.html"_s)), ja ? u"nieuw"_s : u"oud"_s);
    }

    voorbeeld->findChild<QAction*>(u"ButBrowser"_s)->trigger();
    // The browser gets a page without the jump link as well, with the photo beside it under its
    // own name.
    const QString inBrowser = QUrl(testwereld().geopend.value(0)).toLocalFile();
    EXPECT_EQ(leesProefbestand(inBrowser), u"<p>Zoë <img src=\"foto.jpg\">"_s);
    EXPECT_TRUE(QFile::exists(QFileInfo(inBrowser).dir().filePath(u"foto.jpg"_s)));

    // Nor does a PDF replace the tree that is open.
    const QByteArray boom = leesProefbytes(Database->stamboompad);
    meldingscript().verwacht(u"is momenteel geopend"_s);
    QTimer::singleShot(0, [&] {
        auto* dialoog = qobject_cast<QPrintDialog*>(QApplication::activeModalWidget());
        ASSERT_TRUE(dialoog);
        dialoog->printer()->setOutputFileName(Database->stamboompad);
        // This range must not come back in the next print dialog, which is checked there.
        dialoog->printer()->setFromTo(2, 2);
        dialoog->printer()->setPrintRange(QPrinter::PageRange);
        dialoog->printer()->setOutputFormat(QPrinter::PdfFormat);
        // done() closes the dialog with the printer as it was set here. The second time the file
        // name goes through the dialog's own field and accept().
        dialoog->done(QDialog::Accepted);
    });
    voorbeeld->findChild<QAction*>(u"ButPrint"_s)->trigger();
    // No progress window means that printing did not begin, and the bytes of the tree have to be
    // the same as before.
    EXPECT_FALSE(voorbeeld->findChild<QProgressDialog*>());
    EXPECT_EQ(leesProefbytes(Database->stamboompad), boom);

    // A PDF with text and without the links, which nobody could follow.
    const QString pdf = testmap() + u"zoë.pdf"_s;
    QTimer::singleShot(0, [&] {
        auto* dialoog = qobject_cast<QPrintDialog*>(QApplication::activeModalWidget());
        ASSERT_TRUE(dialoog);
        EXPECT_EQ(dialoog->printer()->printRange(), QPrinter::AllPages); // whatever was chosen for another page
        EXPECT_TRUE(dialoog->printer()->pageRanges().isEmpty());
        dialoog->printer()->setOutputFormat(QPrinter::PdfFormat);
        dialoog->findChild<QLineEdit*>(u"filename"_s)->setText(pdf);
        dialoog->accept();
    });
    voorbeeld->findChild<QAction*>(u"ButPrint"_s)->trigger();
    // Printing goes on after the command returns, so the progress window is already there while
    // the file still has to be awaited.
    EXPECT_TRUE(voorbeeld->findChild<QProgressDialog*>());
    EXPECT_TRUE(wachtTot([&] { return QFile::exists(pdf); }));
    const QByteArray gedrukt = leesProefbytes(pdf);
    // A font shows that the text was not printed as a picture; a link to an address would have
    // left a /URI entry.
    EXPECT_TRUE(gedrukt.startsWith("%PDF") && gedrukt.contains("/Font"));
    EXPECT_FALSE(gedrukt.contains("/URI"));
}

TEST_F(Voorbeeld, VanEenReeksBladenKomtElkBladEenKeerUitDePrinter)
{
    // Counts the sheets that come out. The first needs no newPage(), so counting starts at 1; the
    // increment is never zero and does not influence the returned value.
    struct Teller : QPrinter {
        bool newPage() override { return ++bladen && QPrinter::newPage(); }
        int bladen = 1;
    } papier;
    const QString blad = u"<p style='break-after:page'>blad</p>"_s;
    const QString pagina = schrijfProefbestand(testmap() + u"bladen.html"_s, blad.repeated(5).toUtf8());
    venster->openBestand(pagina); // loads the engine
    wachtOpPagina();
    // The function is looked up in the library at run time, and decltype takes its type from the
    // header without linking to it.
    const auto maak = reinterpret_cast<decltype(&maakWebmotor)>(
        QLibrary(QCoreApplication::applicationDirPath() + u"/libkwistelweb.so"_s).resolve("maakWebmotor"));
    ASSERT_TRUE(maak);

    bool geladen = false;
    // Stays empty until the engine reports back, which keeps "not finished yet" apart from
    // "failed".
    std::optional<bool> gedrukt;
    IWebmotor::Luisteraar luisteraar;
    luisteraar.magNavigeren = [](const QUrl&) { return true; };
    luisteraar.magLaden = [](const QUrl&, bool) { return true; };
    luisteraar.historieVeranderd = [](bool, bool) {};
    luisteraar.linkAangewezen = [](const QString&) {};
    luisteraar.geladen = [&](bool gelukt) { geladen = gelukt; };
    luisteraar.afgedrukt = [&](bool gelukt) { gedrukt = gelukt; };
    // `papier` gets its settings before neemInstellingenOver() is called. Sheets 2 to 4 of the
    // five are asked for, so three should come out.
    papier.setOutputFormat(QPrinter::PdfFormat);
    papier.setOutputFileName(testmap() + u"bladen.pdf"_s);
    papier.setResolution(72);
    papier.setFromTo(2, 4);
    Tussenprinter tussen(papier);
    tussen.neemInstellingenOver();
    // Declared last, so the engine is destroyed before the printers and the variables that its
    // callbacks write to.
    const std::unique_ptr<IWebmotor> motor(maak(luisteraar));
    motor->laad(QUrl::fromLocalFile(pagina));
    ASSERT_TRUE(wachtTot([&] { return geladen; }));
    motor->drukAf(&tussen);
    ASSERT_TRUE(wachtTot([&] { return gedrukt.has_value(); }));
    EXPECT_TRUE(*gedrukt);
    EXPECT_EQ(papier.bladen, 3);
}
