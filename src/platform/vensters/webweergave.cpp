#include "platform/vensters/webweergave.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/tussenprinter.h"
#include "platform/vensters/veilig.h"
#include "platform/vreemdbestand.h"
#include "platform/webmotor/iWebmotor.h"
#include <QOpenGLContext>
#include <QPageSetupDialog>
#include <QPrintDialog>
#include <QPrinter>
#include <QtWidgets>
#include <unistd.h>

using namespace Qt::StringLiterals;

// Exported by Qt for its own modules; see laadModule.
Q_GUI_EXPORT void qt_gl_set_global_share_context(QOpenGLContext* context);

namespace
{
decltype(&maakWebmotor) maakMotor = nullptr;

void laadModule()
{
    if (maakMotor)
        return;
    const Zandloper zandloper;
    // The engine refuses to start its sandbox for root.
    if (::geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    // Pages of text need no graphics card, and using one would have to be prepared at the start of the program.
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", qgetenv("QTWEBENGINE_CHROMIUM_FLAGS") + " --disable-gpu");
    // Even then the engine reads the format of the shared OpenGL context, and crashes without one. An empty context
    // will do; the public way to get one, Qt::AA_ShareOpenGLContexts, loads the graphics driver at every start.
    if (!QOpenGLContext::globalShareContext())
        qt_gl_set_global_share_context(new QOpenGLContext(qApp));
    QLoggingCategory::setFilterRules(u"qt.webenginecontext=false"_s); // a page of remarks on that choice
    QLibrary module(QCoreApplication::applicationDirPath() + u"/libkwistelweb.so"_s);
    maakMotor = reinterpret_cast<decltype(maakMotor)>(module.resolve("maakWebmotor"));
    if (!maakMotor)
        throw Exception(u"De pagina kan niet worden getoond: "_s + module.errorString());
}

// One for all pages, so that its settings last. It goes with the application object.
struct Printers : QObject {
    Printers() : QObject(qApp)
    {
        constexpr qreal marge = 15; // the engine takes no notice of the margins that a page asks for
        echte.setPageMargins({marge, marge, marge, marge}, QPageLayout::Millimeter);
    }
    QPrinter echte{QPrinter::HighResolution};
    Tussenprinter voorMotor{echte};
    QPointer<Webweergave> opPapier; // the last whose page went to them
};

Printers& printers()
{
    static auto* beide = new Printers;
    return *beide;
}
} // namespace

Webweergave::Webweergave(QWidget* ouder) : QWidget(ouder), zoekveld(new QLineEdit(this))
{
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->setSpacing(0);
    indeling->addWidget(zoekveld, 0, Qt::AlignBottom);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setBackgroundRole(QPalette::Base);
    setAutoFillBackground(true);

    const auto actie = [this](const QString& bijschrift, const QKeySequence& toets, std::function<void()> handeling) {
        QAction* nieuw = addAction(bijschrift, toets);
        connect(nieuw, &QAction::triggered, this, veilig("Webweergave", [this, handeling] {
                    if (motor)
                        handeling();
                }));
        return nieuw;
    };
    actieKopieren = actie(u"Kopiëren"_s, {}, [this] { motor->kopieer(); });
    actieAlles = actie(u"Alles selecteren"_s, {}, [this] { motor->selecteerAlles(); });
    actieZoeken = actie(u"Zoeken..."_s, QKeySequence::Find, [this] { zoeken(); });
    actieAfdrukken = actie(u"Afdrukken..."_s, QKeySequence::Print, [this] { afdrukken(); });
    bouwZoekveld();
    connect(qApp, &QCoreApplication::aboutToQuit, this, &Webweergave::wachtOpPapier);
}

Webweergave::~Webweergave() = default;

void Webweergave::bouwZoekveld()
{
    zoekveld->setObjectName(u"zoekveld"_s);
    zoekveld->setPlaceholderText(u"Zoeken..."_s);
    zoekveld->hide();
    const auto zoek = [this] {
        if (motor)
            motor->zoek(zoekveld->text(),
                        QGuiApplication::keyboardModifiers() & Qt::ShiftModifier && !zoekveld->isModified());
        zoekveld->setModified(false);
    };
    connect(zoekveld, &QLineEdit::textChanged, this, zoek);
    connect(zoekveld, &QLineEdit::returnPressed, this, zoek);
    new QShortcut(
        Qt::Key_Escape, zoekveld, this,
        [this] {
            zoekveld->clear();
            zoekveld->hide();
            setFocus();
        },
        Qt::WidgetShortcut);
}

bool Webweergave::isMotorGeladen()
{
    return maakMotor != nullptr;
}

void Webweergave::startMotor()
{
    laadModule();
    IWebmotor::Luisteraar luisteraar;
    luisteraar.magNavigeren = [this](const QUrl& doel) { return magNavigeren(doel); };
    luisteraar.magLaden = [this](const QUrl& deel, bool vanWebsite) { return magLaden(deel, vanWebsite); };
    luisteraar.historieVeranderd = [this](bool terug, bool vooruit) { Q_EMIT historieVeranderd(terug, vooruit); };
    luisteraar.linkAangewezen = [this](const QString& adres) {
        Q_EMIT linkAangewezen(QUrl::fromPercentEncoding(adres.toUtf8()));
    };
    luisteraar.geladen = [this](bool gelukt) { Q_EMIT geladen(gelukt); };
    luisteraar.afgedrukt = veilig("Webweergave::afdrukken", [this](bool gelukt) {
        druktAf = false;
        if (const QString reden = printers().voorMotor.neemBezwaar(); !gelukt || !reden.isEmpty())
            throw Exception(u"De pagina kan niet worden afgedrukt: "_s +
                            (reden.isEmpty() ? u"de printer neemt haar niet aan."_s : reden));
    });
    motor.reset(maakMotor(luisteraar));
    static_cast<QVBoxLayout*>(layout())->insertWidget(0, motor->beeld(), 1);
    setFocusProxy(motor->beeld());
}

bool Webweergave::magNavigeren(const QUrl& doel)
{
    bool mag = !voorNavigatie;
    if (voorNavigatie)
        voerVeiligUit("Webweergave::voorNavigatie",
                      [&] { mag = voorNavigatie(doel, QUrl::fromPercentEncoding(doel.toEncoded())); });
    if (mag)
        huidig = doel;
    return mag;
}

// A page that is printed to a file is a copy elsewhere of the page that is shown, and has the same folder.
bool Webweergave::magLaden(const QUrl& deel, bool vanWebsite) const
{
    if (vanWebsite || !deel.isLocalFile())
        return vanWebsite ? !deel.isLocalFile() : deel.scheme() == u"data";
    return Vreemdbestand::magMee(deel.toLocalFile(), QStringList(ookUit) << QFileInfo(huidig.toLocalFile()).path());
}

void Webweergave::Navigate(const QUrl& url)
{
    if (!motor && url.scheme() == u"about")
        return;
    if (!motor)
        startMotor();
    motor->laad(url);
}

void Webweergave::GoBack()
{
    if (motor)
        motor->terug();
}

void Webweergave::GoForward()
{
    if (motor)
        motor->vooruit();
}

void Webweergave::sluitPagina()
{
    stopPdf();
    wachtOpPapier();
    setFocusProxy(nullptr);
    motor.reset();
    huidig.clear();
    druktAf = false;
}

void Webweergave::geefBroncode(const std::function<void(const QByteArray&)>& antwoord)
{
    if (!motor || motor->adres().isEmpty())
        return;
    if (motor->adres().isLocalFile()) {
        return antwoord(Bestandssysteem::inhoudVanBestand(motor->adres().toLocalFile()));
    }
    motor->geefHtml([zelf = QPointer(this), antwoord](const QString& html) {
        // The byte-order mark outweighs the character set that the page names.
        const QByteArray bytes = "\xEF\xBB\xBF" + html.toUtf8();
        if (zelf && !html.isEmpty())
            Toepassing::zodraVrij(zelf, "Webweergave::geefBroncode", [=] { antwoord(bytes); });
    });
}

void Webweergave::zoeken()
{
    zoekveld->show();
    zoekveld->selectAll();
    zoekveld->setFocus();
}

void Webweergave::afdrukken()
{
    if (!motor || druktAf)
        return;
    wachtOpPrinters();
    printers().echte.setPrintRange(QPrinter::AllPages); // the sheets that were chosen for another page, out of sight
    printers().echte.setPageRanges({});
    printers().echte.setCopyCount(1);
    if (QPrintDialog(&printers().echte, this).exec() != QDialog::Accepted || !motor)
        return;
    if (printers().echte.outputFormat() != QPrinter::PdfFormat)
        drukAfOpPapier();
    else if (const QString doel = printers().echte.outputFileName(); !weigerPdf || !weigerPdf(doel))
        drukAfNaarPdf(doel);
}

void Webweergave::drukAfOpPapier()
{
    // The engine makes a picture of each sheet; at the full resolution of a printer that takes gigabytes.
    constexpr int puntenPerInch = 300;
    printers().echte.setResolution(puntenPerInch);
    printers().voorMotor.neemInstellingenOver();
    druktAf = true;
    printers().opPapier = this;
    motor->drukAf(&printers().voorMotor);
}

// The printers serve one page at a time, and keep their settings while they are drawn on.
void Webweergave::wachtOpPrinters()
{
    if (printers().opPapier)
        printers().opPapier->wachtOpPapier();
}

// The engine draws in a thread of its own, on the printers above, and can't be stopped. Without its page there is no
// print, and without the printers a crash: so both wait.
void Webweergave::wachtOpPapier()
{
    if (!druktAf)
        return;
    QProgressDialog wachten(u"Bezig met afdrukken..."_s, {}, 0, 0);
    wachten.setWindowTitle(u"Afdrukken"_s);
    wachten.setWindowModality(Qt::ApplicationModal);
    wachten.show();
    while (druktAf)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void Webweergave::drukAfNaarPdf(const QString& doel)
{
    QUrl bron = huidig;
    const auto kopie = std::make_shared<QTemporaryFile>(QDir::tempPath() + u"/kwistel-XXXXXX.html"_s);
    if (voorPdf && huidig.isLocalFile()) {
        const QByteArray pagina = voorPdf(Bestandssysteem::inhoudVanBestand(huidig.toLocalFile()), huidig);
        if (!kopie->open() || kopie->write(pagina) != pagina.size() || !kopie->flush())
            throw EBestandsfout(u"De pagina kan niet worden afgedrukt: "_s + kopie->errorString());
        bron = QUrl::fromLocalFile(kopie->fileName());
    }

    druktAf = true;
    bezig = new QProgressDialog(u"Bezig met afdrukken..."_s, u"Annuleer"_s, 0, 0, this);
    bezig->setWindowTitle(u"Afdrukken"_s);
    bezig->setWindowModality(Qt::WindowModal);
    connect(bezig, &QProgressDialog::canceled, this, &Webweergave::stopPdf);
    bezig->show();
    // The copy must last until the answer.
    const auto bewaar = [this, doel, kopie](const QByteArray& pdf) {
        stopPdf();
        voerVeiligUit("Webweergave::afdrukken", [&] {
            if (pdf.isEmpty())
                throw Exception(u"De pagina kan niet worden afgedrukt."_s);
            Bestandssysteem::vervangBestand(doel, pdf);
        });
    };
    motor->maakPdf(bron, printers().echte.pageLayout(), printers().echte.pageRanges(), bewaar);
}

void Webweergave::stopPdf()
{
    if (!bezig)
        return;
    bezig->hide();
    bezig->deleteLater();
    bezig = nullptr;
    druktAf = false;
    motor->stopPdf();
}

void Webweergave::printerInstellen()
{
    wachtOpPrinters();
    QPageSetupDialog(&printers().echte, this).exec();
}

void Webweergave::contextMenuEvent(QContextMenuEvent* gebeurtenis)
{
    QMenu::exec({actieKopieren, actieAlles, actieZoeken, actieAfdrukken}, gebeurtenis->globalPos(), nullptr, this);
}
