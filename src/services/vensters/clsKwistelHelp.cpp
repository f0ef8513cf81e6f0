/*
 * Finds the help and shows it at the topic of a control. toonHelpVoorControl looks up the topic
 * number, toonHelp chooses between an HTML file, a .chm file and the built-in page, and toonPagina
 * shows HTML in one window that is made at first use and then kept. That window stores its place
 * in Instellingen::Help.
 */
#include "clsKwistelHelp.h"
#include "nsStyle.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/instelling.h"
#include "services/vensters/vensterplaats.h"
#include <QtWidgets>

namespace
{
// Made by the first call of instantie and destroyed by sluit; a call after that makes a new one.
std::unique_ptr<ClsKwistelHelp> enige;

// Reads the help file and remembers where the user puts it.
class Helpvenster : public QTextBrowser
{
public:
    Helpvenster()
    {
        setWindowTitle(ClsVertaler::vertaal(QStringLiteral("Help")));
        document()->setDocumentMargin(NsStyle::schaal(20));
        // Keeps the browser from following links itself, so that each click is judged by the
        // handler below.
        setOpenLinks(false);
        new QShortcut(Qt::Key_Escape, this, this, &QWidget::close);
        connect(this, &QTextBrowser::anchorClicked, this, veilig("Helpvenster::link", [this](const QUrl& doel) {
                    // Makes a relative link whole against the current page. Local and built-in
                    // pages open here, web addresses go outside, and a link of any other kind does
                    // nothing.
                    const QUrl volledig = source().resolved(doel);
                    if (volledig.isLocalFile() || volledig.scheme() == QStringLiteral("qrc"))
                        setSource(volledig);
                    else if (volledig.scheme().startsWith(QStringLiteral("http")))
                        buitenwereld().open(volledig);
                }));
    }

protected:
    void showEvent(QShowEvent* gebeurtenis) override
    {
        auto& plaats = Instellingen::Help;
        if (plaats.ScreenTop < 0) { // left on a screen that is gone
            plaats.ScreenLeft = plaats.ScreenTop = 0;
            plaats.ScreenWidth = 640;
            plaats.ScreenHeight = 480;
        }
        // A spontaneous event comes from the window system, for instance after minimising; the
        // window then stays where the user had it.
        if (!gebeurtenis->spontaneous())
            zetOpPlaats(this, plaats);
        geplaatst = true;
        QTextBrowser::showEvent(gebeurtenis);
    }
    void moveEvent(QMoveEvent* gebeurtenis) override
    {
        QTextBrowser::moveEvent(gebeurtenis);
        onthoud();
    }
    void resizeEvent(QResizeEvent* gebeurtenis) override
    {
        QTextBrowser::resizeEvent(gebeurtenis);
        onthoud();
    }

private:
    void onthoud()
    {
        // A negative top is skipped because showEvent takes one for a lost place and falls back to
        // 640x480 in the corner.
        if (geplaatst && isVisible() && y() >= 0)
            onthoudPlaats(this, Instellingen::Help);
    }
    bool geplaatst = false; // what it was before is nobody's choice
};
} // namespace

ClsKwistelHelp& ClsKwistelHelp::instantie()
{
    if (!enige)
        enige = std::make_unique<ClsKwistelHelp>();
    return *enige;
}

void ClsKwistelHelp::sluit()
{
    // The help window is made without a parent, so no other window deletes it.
    if (enige)
        delete enige->helpvenster;
    enige.reset();
}

QString ClsKwistelHelp::helpbestand(const QString& extensie) const
{
    const QFileInfo programma(buitenwereld().programmabestand());
    // Only the last suffix goes: Kwistel.exe with ".html" gives Kwistel.html.
    const QString naam = programma.completeBaseName() + extensie;
    // An updated file lies where the program may write.
    for (const QString& map : {buitenwereld().programmamap(), programma.path() + QLatin1Char('/')}) {
        const QString pad = Bestandssysteem::zoekBestand(map + naam);
        if (Bestandssysteem::bestaat(pad))
            return pad;
    }
    return {};
}

void ClsKwistelHelp::toonHelpVoorControl(const QObject* control)
{
    int context = 0;
    if (control && control->isWidgetType())
        for (const QObject* om = control; om && !context; om = om->parent())
            context = om->property("HelpContext").toInt();
    toonHelp(context);
}

void ClsKwistelHelp::toonHelp(int context)
{
    // HTML is looked for in both folders before a .chm gets its turn. The .chm opens in an outside
    // program, without the topic.
    if (const QString pagina = helpbestand(QStringLiteral(".html")); !pagina.isEmpty())
        toonPagina(QUrl::fromLocalFile(pagina), context);
    else if (const QString boek = helpbestand(QStringLiteral(".chm")); !boek.isEmpty())
        buitenwereld().open(QUrl::fromLocalFile(boek));
    else
        toonPagina(QUrl(QStringLiteral("qrc:/help/Kwistel.html")), context);
}

void ClsKwistelHelp::toonPagina(QUrl adres, int context)
{
    if (!helpvenster)
        helpvenster = new Helpvenster;
    auto* venster = static_cast<Helpvenster*>(helpvenster.data());

    // A dialog that waits for an answer leaves only its own windows in use.
    venster->winId();
    const QWidget* dialoog = QApplication::activeModalWidget();
    // Set anew each time: without a dialog, null undoes the tie to an earlier one.
    venster->windowHandle()->setTransientParent(dialoog ? dialoog->windowHandle() : nullptr);
    venster->showNormal();
    venster->raise();
    venster->activateWindow();

    // Only now that the window has its size is it known where a topic lies.
    venster->verticalScrollBar()->setValue(0); // for a topic that doesn't exist
    // Topic 120 becomes the anchor #120 of the page; 0 leaves the address as it is.
    if (context)
        adres.setFragment(QString::number(context));
    venster->setSource(adres);
}
