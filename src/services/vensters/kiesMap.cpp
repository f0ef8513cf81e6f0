#include "kiesMap.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include <QFileDialog>
#include <QLabel>
#include <QLayout>

namespace
{
bool openBijShift(const QString& map)
{
    // Only a folder: the text may come from a received tree and name a program.
    if (!(buitenwereld().toetsen() & Qt::ShiftModifier) || !Bestandssysteem::mapBestaat(map))
        return false;
    buitenwereld().open(QUrl::fromLocalFile(Bestandssysteem::metSchuineStrepen(map)));
    return true;
}
} // namespace

bool NsBestand::kiesMap(QWidget* eigenaar, QString& map)
{
    if (openBijShift(map))
        return false;
    QFileDialog dialoog(eigenaar, ClsVertaler::vertaal(QStringLiteral("Selecteer map")),
                        Bestandssysteem::metSchuineStrepen(map));
    dialoog.setFileMode(QFileDialog::Directory);
    dialoog.setOptions(QFileDialog::ShowDirsOnly | QFileDialog::DontUseNativeDialog);
    auto* opdracht = new QLabel(ClsVertaler::vertaal(QStringLiteral("Selecteer of maak de gewenste map")), &dialoog);
    opdracht->setContentsMargins(dialoog.layout()->contentsMargins() - QMargins(0, 0, 0, 11));
    dialoog.layout()->setMenuBar(opdracht); // above everything else
    const bool gekozen = dialoog.exec() == QDialog::Accepted;
    if (gekozen && !dialoog.selectedFiles().isEmpty())
        map = dialoog.selectedFiles().constFirst();
    return gekozen;
}
