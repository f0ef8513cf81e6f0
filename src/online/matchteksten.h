#pragma once
#include <QString>

// How the stored results of online matching are named, and found again on the web site. For every thread.

class ClsDatabase;
struct ClsMyHeritageMatchRecord;

QString valueAddSoortTekst(unsigned soort); // translated
// The address of a person's matches, with the present settings; empty when there is none.
QString onlineZoekresultaatUrl(const ClsDatabase& boom, const ClsMyHeritageMatchRecord& match);
