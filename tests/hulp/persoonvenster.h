/*
 * Drives the main window through its own widgets and key presses. The constructor puts the global
 * settings in a known state, start() then builds the window and may open a tree, and the other
 * methods find widgets by object name, type into them and read them back. Window, open tree and
 * current person are program-wide globals, so one window at a time is in use. Methods that touch
 * `venster` need start() first.
 */
#pragma once
#include "app/vensters/sFrmPersoon.h"
#include "app/vensters/sFrmVensters.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/sFrmKoppelen.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include <QTest>
#include <QtWidgets>

using namespace Qt::StringLiterals;

// The main window with a tree, and somebody at the keyboard.
struct Persoonvenster : testing::Test {
    Persoonvenster()
    {
        Privacystatus::zet(pfsNietToepassen);
        NsStyle::pasUiterlijkToe();
        NsProgrammaSettings::Screens.Visible = false;
        NsProgrammaSettings::MainScreen.ScreenWidth = 1100;
        NsProgrammaSettings::MainScreen.ScreenHeight = 760;
        PreferencesScreenMain.ShowPersons = true;
        programmaSluit = programmaStart = false;
    }
    // The changed mark goes off before the file is closed, so edits made by a test do not count as
    // unsaved work by then. The dialog's global pointer is emptied once the window it was built
    // with has gone.
    ~Persoonvenster() override
    {
        // Null when start() got no path or the file did not open.
        if (Database)
            Database->zetGewijzigd(false);
        if (venster)
            venster->sluitBestandMetVraag(false);
        venster.reset();
        DlgPrivacyFilter = nullptr;
        programmaSluit = false;
        PreferencesScreenMain.ShowPersons = false;
    }
    void start(const QString& boom = {}) // without one: no tree is open
    {
        // FrmPersoon is set before the other two objects are built and before the window is shown,
        // so code that reaches for the global finds it.
        venster = std::make_unique<TFrmPersoon>();
        FrmPersoon = venster.get();
        FrmVensters = new TFrmVensters(venster.get());
        DlgPrivacyFilter = new TDlgPrivacyFilter(venster.get());
        venster->show();
        QApplication::setActiveWindow(venster.get());
        if (boom.isEmpty())
            return;
        pad = boom;
        venster->openBestand(pad);
        // A failed ASSERT leaves start() only; the test that called it goes on.
        ASSERT_TRUE(Database);
    }
    void beeld(const QString& naam)
    {
        const QString map = qEnvironmentVariable("KWISTEL_BEELDEN");
        if (map.isEmpty())
            return;
        // Pending paint events come first, so the picture shows the latest state. An open modal
        // dialog is taken instead of the main window.
        QCoreApplication::processEvents();
        (QApplication::activeModalWidget() ? QApplication::activeModalWidget() : venster.get())
            ->grab()
            .save(map + u'/' + naam + u".png"_s);
    }
    QWidget* veld(QAnyStringView code) const
    {
        // The code is the object name of the widget. A missing one is reported and gives null, so
        // callers that use the result at once need a name that exists.
        auto* gevonden = venster->findChild<QWidget*>(code.toString());
        EXPECT_TRUE(gevonden) << code.toString().toStdString();
        return gevonden;
    }
    QString tekst(QAnyStringView code) const { return veld(code)->property("text").toString(); }
    // Goes to a field and types; Tab leaves it.
    void typ(const QString& code, const QString& text, bool tab = true)
    {
        QWidget* doel = veld(code);
        QApplication::setActiveWindow(venster.get()); // a dialog may have been there
        // A field on a hidden page cannot take the focus. The search also finds tab widgets inside
        // tab pages, so each page around the field is brought to the front.
        for (auto* boek : venster->findChildren<QTabWidget*>())
            for (int pagina = 0; pagina < boek->count(); ++pagina)
                if (boek->widget(pagina)->isAncestorOf(doel))
                    boek->setCurrentIndex(pagina);
        doel->setFocus();
        // What is typed replaces the old text because that is selected first. An empty `text`
        // sends no keys and leaves the old text standing.
        QTest::keySequence(doel, QKeySequence::SelectAll);
        QTest::keyClicks(doel, text);
        if (tab)
            QTest::keyClick(doel, Qt::Key_Tab);
    }
    std::uint32_t wie() const { return huidigePersoon ? huidigePersoon->persoonId : 0; }
    QString naam() const { return tekst(u"_NAMEFIRS"_s) + u' ' + tekst(u"_SURN"_s); }

    // Fills in the link dialogs that the command opens, one after the other, with keys alone: each text goes where the
    // focus is, "\t" on to the next, "\n" is OK, "+" OK and the next person.
    void metDialogen(const char* opdracht, QStringList toetsen, const QString& foto = {})
    {
        QTimer beurt;
        // A modal dialog keeps trigger() from returning, so the keys must come from a timer that
        // runs inside the dialog's event loop. Each tick uses one string of the list: {"Jan\t+",
        // "Els\n"} takes two.
        QObject::connect(&beurt, &QTimer::timeout, [&] {
            auto* dialoog = qobject_cast<TFrmKoppelen*>(QApplication::activeModalWidget());
            // A dialog that already has a result is on its way out and must not use up the next
            // string.
            if (!dialoog || dialoog->modaalResultaat() != TFrmKoppelen::mrGeen)
                return;
            if (toetsen.isEmpty()) {
                ADD_FAILURE() << opdracht << ": the dialog stays open";
                // Without this the dialog would wait for ever and trigger() would not return.
                return dialoog->reject();
            }
            for (const QChar teken : toetsen.takeFirst()) {
                // Asked again for each character, since a Tab has moved the focus.
                QWidget* in = dialoog->focusWidget();
                if (teken == u'\n' || teken == u'+') {
                    // Before the click, which can close the dialog.
                    if (!foto.isEmpty())
                        beeld(foto);
                    dialoog->findChild<QPushButton*>(teken == u'\n' ? u"ButOk"_s : u"ButVolgende"_s)->click();
                } else if (teken == u'\t') {
                    QTest::keyClick(in, Qt::Key_Tab);
                } else {
                    QTest::keyClick(in, teken.toLatin1());
                }
            }
        });
        beurt.start(5);
        venster->actie(opdracht)->trigger();
        // Strings left over mean that fewer dialogs came than the test expected.
        EXPECT_TRUE(toetsen.isEmpty()) << opdracht;
    }

    std::unique_ptr<TFrmPersoon> venster;
    QString pad;
};

inline QString maakBoom(const std::function<void(Testboom&)>& vul)
{
    // The tree is closed when this function returns, and closing does not save. Hence the save
    // here; the path that comes back can go straight to start().
    Testboom boom;
    vul(boom);
    EXPECT_TRUE(boom->bewaar());
    return boom.pad;
}
