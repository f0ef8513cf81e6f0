#pragma once
#include <QString>

// How the stored results of online matching are named, and found again on the web site. For every thread.

class ClsDatabase;
class QUrl;
struct ClsMyHeritageMatchRecord;

QString valueAddSoortTekst(unsigned soort); // translated
// The address of a person's matches, with the present settings; empty when there is none.
QString onlineZoekresultaatUrl(const ClsDatabase& boom, const ClsMyHeritageMatchRecord& match);
// What a person's matches would add to the tree, for a hint.
QString onlineZoekresultaatTekst(const ClsDatabase& boom, std::uint32_t persoonId, bool metKop);

bool isWebadres(const QUrl& adres); // http or https, with a host
// Opens the match page in the browser, and has the person asked for again afterwards. For the main thread.
void openOnlineZoekresultaat(const ClsDatabase& boom, const ClsMyHeritageMatchRecord& match);
