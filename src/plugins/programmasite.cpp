/*
 * Reads the program's download page as a plug-in description and compares the newest version it
 * names with the running one.
 */
#include "programmasite.h"
#include "clsPlugin.h"
#include "clsWwwWrapper.h"
#include "platform/uitzondering.h"
#include "settings/websites.h"

bool nieuwereVersieBeschikbaar(const std::function<bool()>& moetStoppen)
{
    const QString adres = downloadpagina();
    if (adres.isEmpty() || !ClsWwwWrapper::isVerbonden())
        return false;
    try {
        ClsPlugin beschrijving({}, {});
        // Strictly newer: a page naming the running version gives false.
        return beschrijving.leesBeschrijving(ClsWwwWrapper(moetStoppen).leesRegels(adres)) &&
               beschrijving.nieuwsteVersie > ClsKwistelVersie::vanProgramma();
    } catch (const EConvertError&) {
        return false; // a page with a version that is none tells nothing
    }
}
