/*
 * Asks for one existing .kwsb file, starting in the stamboommap of Database, which must therefore
 * be set; value(0) turns an empty selection into an empty path instead of a failing index.
 */
#include "lists/sDlgAantekeningImport.h"
#include "database/clsDatabase.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

TDlgAantekeningImport::TDlgAantekeningImport(QWidget* eigenaar)
    : QFileDialog(eigenaar, ClsVertaler::vertaal(u"Aantekeningen importeren"_s), Database->stamboommap,
                  ClsVertaler::vertaal(u"Kwistel-bestanden (*.kwsb)"_s))
{
    setObjectName(u"DlgAantekeningImport"_s);
    setFileMode(ExistingFile);
}

QString TDlgAantekeningImport::kiesStamboom()
{
    return exec() == Accepted ? selectedFiles().value(0) : QString();
}
