// Qt WebEngine behind IWebmotor. This file is a module that is loaded when the first page is shown: the engine is
// larger than the rest of the program together, and linking it would slow down every start.
#include "platform/webmotor/iWebmotor.h"
#include <QPageRanges>
#include <QPrinter>
#include <QWebEngineHistory>
#include <QWebEngineNewWindowRequest>
#include <QWebEnginePage>
#include <QWebEngineSettings>
#include <QWebEngineUrlRequestInterceptor>
#include <QWebEngineView>

namespace
{
bool isWebsite(const QUrl& adres)
{
    return adres.scheme().startsWith(u"http");
}

// All pages are held the same way: they come from anybody, and stand among the files of the user. Scripts run on web
// sites only.
class Pagina : public QWebEnginePage
{
public:
    explicit Pagina(const IWebmotor::Luisteraar& luisteraar)
        : magNavigeren(luisteraar.magNavigeren), magLaden(luisteraar.magLaden), filter(magLaden)
    {
        settings()->setAttribute(QWebEngineSettings::JavascriptEnabled, false);
        settings()->setAttribute(QWebEngineSettings::LocalContentCanAccessRemoteUrls, false);
        setUrlRequestInterceptor(&filter);
    }
    ~Pagina() override { setUrlRequestInterceptor(nullptr); }

protected:
    bool acceptNavigationRequest(const QUrl& adres, NavigationType soort, bool hoofdframe) override
    {
        const bool gevraagd = soort == NavigationTypeLinkClicked ||
                              (hoofdframe && (soort == NavigationTypeTyped || soort == NavigationTypeBackForward ||
                                              soort == NavigationTypeReload));
        if (!gevraagd && !magLaden(adres, opWebsite))
            return false; // a frame, a form or a refresh that the page brought along
        if ((hoofdframe || gevraagd) && !magNavigeren(adres))
            return false;
        if (hoofdframe) {
            opWebsite = isWebsite(adres);
            settings()->setAttribute(QWebEngineSettings::JavascriptEnabled, opWebsite);
        }
        return true;
    }
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override {}

private:
    class Filter : public QWebEngineUrlRequestInterceptor
    {
    public:
        explicit Filter(const std::function<bool(const QUrl&, bool)>& magLaden) : magLaden(magLaden) {}
        void interceptRequest(QWebEngineUrlRequestInfo& verzoek) override
        {
            // Where the page itself may go, acceptNavigationRequest says.
            if (verzoek.resourceType() != QWebEngineUrlRequestInfo::ResourceTypeMainFrame &&
                !magLaden(verzoek.requestUrl(), isWebsite(verzoek.firstPartyUrl())))
                verzoek.block(true);
        }

    private:
        const std::function<bool(const QUrl&, bool)>& magLaden;
    };

    const std::function<bool(const QUrl&)> magNavigeren;
    const std::function<bool(const QUrl&, bool)> magLaden;
    Filter filter;
    bool opWebsite = false;
};

class Webmotor : public IWebmotor
{
public:
    explicit Webmotor(const Luisteraar& luisteraar) : luisteraar(luisteraar), pagina(luisteraar)
    {
        weergave.setPage(&pagina);
        weergave.setContextMenuPolicy(Qt::NoContextMenu); // the owner has its own
        weergave.setAcceptDrops(false);
        const auto meldHistorie = [this, meld = luisteraar.historieVeranderd] {
            meld(pagina.history()->canGoBack(), pagina.history()->canGoForward());
        };
        QObject::connect(&pagina, &QWebEnginePage::urlChanged, &verbindingen, meldHistorie);
        QObject::connect(&pagina, &QWebEnginePage::loadFinished, &verbindingen, meldHistorie);
        QObject::connect(&pagina, &QWebEnginePage::loadFinished, &verbindingen, luisteraar.geladen);
        QObject::connect(&pagina, &QWebEnginePage::linkHovered, &verbindingen, luisteraar.linkAangewezen);
        QObject::connect(&weergave, &QWebEngineView::printFinished, &verbindingen, luisteraar.afgedrukt);
        // A link that asks for a new window opens in this one.
        QObject::connect(&pagina, &QWebEnginePage::newWindowRequested, &verbindingen,
                         [this](QWebEngineNewWindowRequest& verzoek) {
                             const QUrl doel = verzoek.requestedUrl();
                             if (verzoek.isUserInitiated() && (!doel.isLocalFile() || adres().isLocalFile()))
                                 QMetaObject::invokeMethod(
                                     &verbindingen, [this, doel] { laad(doel); }, Qt::QueuedConnection);
                         });
    }

    QWidget* beeld() override { return &weergave; }
    void laad(const QUrl& adres) override { pagina.load(adres); }
    QUrl adres() const override { return pagina.url(); }
    void terug() override { weergave.back(); }
    void vooruit() override { weergave.forward(); }
    void kopieer() override { pagina.triggerAction(QWebEnginePage::Copy); }
    void selecteerAlles() override { pagina.triggerAction(QWebEnginePage::SelectAll); }
    void zoek(const QString& tekst, bool achteruit) override
    {
        pagina.findText(tekst, achteruit ? QWebEnginePage::FindBackward : QWebEnginePage::FindFlags());
    }
    void drukAf(QPrinter* printer) override
    {
        weergave.print(printer);
        // The engine has taken the range by now, and makes a document of those sheets only. When it draws that document
        // it would look for the range once more.
        printer->setPageRanges({});
    }
    void maakPdf(const QUrl& adres, const QPageLayout& blad, const QPageRanges& bladen,
                 const std::function<void(const QByteArray&)>& antwoord) override
    {
        // The engine can't stop printing, but it can drop a page; so this is a page that nobody sees.
        Luisteraar zwijgend = luisteraar;
        zwijgend.magNavigeren = [](const QUrl&) { return true; };
        gedrukt = std::make_shared<Pagina>(zwijgend);
        const auto klaar = [=, this, deze = std::weak_ptr(gedrukt)](const QByteArray& pdf) {
            if (deze.expired())
                return;
            const auto meld = [=] {
                if (const auto nog = deze.lock())
                    antwoord(pdf);
            };
            QMetaObject::invokeMethod(&verbindingen, meld, Qt::QueuedConnection);
        };
        QObject::connect(gedrukt.get(), &QWebEnginePage::loadFinished, gedrukt.get(),
                         [=, zelf = gedrukt.get()](bool gelukt) {
                             if (gelukt)
                                 zelf->printToPdf(klaar, blad, bladen);
                             else
                                 klaar({});
                         });
        gedrukt->load(adres);
    }
    void stopPdf() override { gedrukt.reset(); }
    void geefHtml(std::function<void(const QString&)> antwoord) override { pagina.toHtml(antwoord); }

private:
    const Luisteraar luisteraar;
    Pagina pagina;
    QWebEngineView weergave;
    QObject verbindingen; // goes first, so that the owner hears nothing of a page that is being taken down
    std::shared_ptr<Pagina> gedrukt;
};
} // namespace

IWebmotor* maakWebmotor(const IWebmotor::Luisteraar& luisteraar)
{
    return new Webmotor(luisteraar);
}
