#include "programmasite.h"
#include "clsPlugin.h"
#include "platform/uitzondering.h"
#include "platform/webclient.h"
#include "services/beschrijvingsregels.h"
#include "settings/websites.h"

bool nieuwereVersieBeschikbaar()
{
    const QString adres = downloadpagina();
    if (adres.isEmpty() || !Webclient::isVerbonden())
        return false;
    const Webclient::Antwoord pagina = Webclient(15).haal(QUrl(adres));
    if (pagina.status != 200)
        return false;
    try {
        ClsPlugin beschrijving({}, {});
        return beschrijving.leesBeschrijving(regelsUitBytes(pagina.inhoud)) &&
               beschrijving.nieuwsteVersie > ClsKwistelVersie::vanProgramma();
    } catch (const EConvertError&) {
        return false; // a page with a version that is none tells nothing
    }
}
