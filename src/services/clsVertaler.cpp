#include "clsVertaler.h"
QString ClsVertaler::vertaal(const QString& text) { return text; }
QString ClsVertaler::vertaalTerug(const QString& text) { return text; }
