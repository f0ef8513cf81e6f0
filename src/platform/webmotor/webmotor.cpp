// Qt WebEngine behind IWebmotor. This file is a module that is loaded when the first page is shown: the engine is
// larger than the rest of the program together, and linking it would slow down every start.
#include "platform/webmotor/iWebmotor.h"
#include <QWebEngineHistory>
#include <QWebEngineNewWindowRequest>
#include <QWebEnginePage>
#include <QWebEngineSettings>
#include <QWebEngineUrlRequestInterceptor>
#include <QWebEngineView>

namespace
{
// Keeps a local page from fetching anything over the network.
class Netwerkfilter : public QWebEngineUrlRequestInterceptor
{
public:
    void interceptRequest(QWebEngineUrlRequestInfo& verzoek) override
    {
        const QUrl adres = verzoek.requestUrl();
        const bool lokaal = adres.isLocalFile() || adres.scheme() == u"data";
        const bool vanWebsite = verzoek.firstPartyUrl().scheme().startsWith(u"http");
        if (!lokaal && !vanWebsite && verzoek.resourceType() != QWebEngineUrlRequestInfo::ResourceTypeMainFrame)
            verzoek.block(true);
    }
};

class Pagina : public QWebEnginePage
{
public:
    explicit Pagina(std::function<bool(const QUrl&)> mag) : magNavigeren(std::move(mag)) {}
    bool afgeschermd = false;

protected:
    bool acceptNavigationRequest(const QUrl& adres, NavigationType soort, bool hoofdframe) override
    {
        const bool gevraagd = soort == NavigationTypeLinkClicked ||
                              (hoofdframe && (soort == NavigationTypeTyped || soort == NavigationTypeBackForward ||
                                              soort == NavigationTypeReload));
        if (afgeschermd && !gevraagd && !opWebsite)
            return false; // a frame, a form or a refresh that the page brought along
        if ((hoofdframe || gevraagd) && !magNavigeren(adres))
            return false;
        if (hoofdframe)
            opWebsite = adres.scheme().startsWith(u"http");
        return true;
    }
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override {}

private:
    std::function<bool(const QUrl&)> magNavigeren;
    bool opWebsite = false;
};

class Webmotor : public IWebmotor
{
public:
    explicit Webmotor(const Luisteraar& luisteraar) : pagina(luisteraar.magNavigeren)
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
    void zetAfgeschermd(bool afgeschermd) override { schermAf(pagina, afgeschermd); }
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
    void drukAf(QPrinter* printer) override { weergave.print(printer); }
    void maakPdf(const QUrl& adres, const QPageLayout& blad, const QPageRanges& bladen,
                 const std::function<void(const QByteArray&)>& antwoord) override
    {
        // The engine can't stop printing, but it can drop a page; so this is a page that nobody sees.
        gedrukt = std::make_shared<Pagina>([](const QUrl&) { return true; });
        schermAf(*gedrukt, pagina.afgeschermd);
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
    void schermAf(Pagina& deze, bool afgeschermd)
    {
        deze.afgeschermd = afgeschermd;
        deze.settings()->setAttribute(QWebEngineSettings::JavascriptEnabled, !afgeschermd);
        deze.settings()->setAttribute(QWebEngineSettings::LocalContentCanAccessRemoteUrls, !afgeschermd);
        deze.setUrlRequestInterceptor(afgeschermd ? &filter : nullptr);
    }

    Netwerkfilter filter;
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
