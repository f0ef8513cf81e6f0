#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class FrmPreview;
}

// Shows an HTML page: the result of a report, an internal overview, or a file that the user opens. There may be
// several, each owned by the main window. A "[JUMP]" link leads to a person, a link to the web leaves the program.
class TFrmPreview : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmPreview(QWidget* eigenaar);
    ~TFrmPreview() override;

    // `uitvoersoort` is an extension without its dot. `tijdelijkeMap`: the file's folder was made for this page alone
    // and is deleted with the window. `uitRapport`: the other files in it belong to the page and are saved with it.
    // `benoemdBestand`: the file has a name worth keeping.
    void toon(const QString& bestand, const QString& uitvoersoort, bool tijdelijkeMap, bool uitRapport,
              bool benoemdBestand);
    // A page of ClsRapportIntern.
    void toonIntern(const QString& bestand);
    // Makes a folder the window's own, as `tijdelijkeMap` does.
    void verwijderBijSluiten(const QString& tijdelijk) { tijdelijkeMappen << tijdelijk; }

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override;

private:
    void bouwKnoppen();
    bool BrowserBeforeNavigate2(const QUrl& url, const QString& adres);
    void BrowserCommandStateChange(bool terug, bool vooruit);
    void ButBackClick();
    void ButForwardClick();
    void ButSaveClick();
    void tbOpenClick();
    void ButBrowserClick();
    void ButPrintClick();
    void ButPrintSetupClick();
    void bewaarPagina(const QByteArray& broncode);
    void bewaarRapport(const QString& doelmap, const QString& pagina, const QString& nieuweNaam);
    void ruimOp();

    std::unique_ptr<Ui::FrmPreview> ui;
    QString map, bestandsnaam; // the folder ends in a separator
    QString uitvoersoort;
    bool uitRapport = false, benoemdBestand = false;
    QSet<std::uint32_t> verwijderd; // persons who left the tree since
    QStringList tijdelijkeMappen;   // they stay as long as "Vorige" can lead back to them
};
