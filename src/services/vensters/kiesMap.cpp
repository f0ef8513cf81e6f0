#include "kiesMap.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include <QFileDialog>
#include <QGridLayout>
#include <QLabel>

namespace
{
bool openBijShift(const QString& map)
{
    // Only a folder: the text may come from a received tree and name a program.
    if (!(buitenwereld().toetsen() & Qt::ShiftModifier) || !Bestandssysteem::mapBestaat(map))
        return false;
    buitenwereld().open(QUrl::fromLocalFile(QString(map).replace(u'\\', u'/')));
    return true;
}
} // namespace

bool NsBestand::kiesMap(QWidget* eigenaar, QString& map)
{
    if (openBijShift(map))
        return false;
    QFileDialog dialoog(eigenaar, ClsVertaler::vertaal(QStringLiteral("Selecteer map")),
                        QString(map).replace(u'\\', u'/'));
    dialoog.setFileMode(QFileDialog::Directory);
    dialoog.setOptions(QFileDialog::ShowDirsOnly | QFileDialog::DontUseNativeDialog);
    if (auto* indeling = qobject_cast<QGridLayout*>(dialoog.layout()))
        indeling->addWidget(new QLabel(ClsVertaler::vertaal(QStringLiteral("Selecteer of maak de gewenste map"))),
                            indeling->rowCount(), 0, 1, -1);
    const bool gekozen = dialoog.exec() == QDialog::Accepted;
    if (gekozen && !dialoog.selectedFiles().isEmpty())
        map = dialoog.selectedFiles().constFirst();
    return gekozen;
}
