#include "kiesMap.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include <QDir>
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
    zetUitleg(dialoog, ClsVertaler::vertaal(QStringLiteral("Selecteer of maak de gewenste map")));
    const bool gekozen = dialoog.exec() == QDialog::Accepted;
    if (gekozen && !dialoog.selectedFiles().isEmpty())
        map = dialoog.selectedFiles().constFirst();
    return gekozen;
}

QString NsBestand::getyptPad(const QString& text)
{
    return text == u"~" || text.startsWith(u"~/") ? QDir::homePath() + text.mid(1) : text;
}

void NsBestand::zetUitleg(QFileDialog& dialoog, const QString& uitleg)
{
    if (!dialoog.layout())
        return;
    auto* label = new QLabel(uitleg, &dialoog);
    label->setTextFormat(Qt::PlainText); // it may hold a path
    label->setWordWrap(true);
    label->setContentsMargins(dialoog.layout()->contentsMargins() - QMargins(0, 0, 0, 11));
    dialoog.layout()->setMenuBar(label);
}
