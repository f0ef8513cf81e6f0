/*
 * Asks the user for a folder or for a path to save to, in a QFileDialog, and adds what that dialog
 * leaves out: a sentence of explanation, the ending of the chosen kind, and a question about
 * replacing that is put after the ending is known. A dialog is set up completely before exec runs
 * it, and the chosen path goes to Eigenmap before the caller gets it.
 */
#include "kiesMap.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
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
    // This comes before zetUitleg: without the desktop's own dialog the window has a layout, and
    // the sentence needs one.
    dialoog.setOptions(QFileDialog::ShowDirsOnly | QFileDialog::DontUseNativeDialog);
    zetUitleg(dialoog, ClsVertaler::vertaal(QStringLiteral("Selecteer of maak de gewenste map")));
    const bool gekozen = dialoog.exec() == QDialog::Accepted;
    if (gekozen && !dialoog.selectedFiles().isEmpty()) {
        map = dialoog.selectedFiles().constFirst();
        Eigenmap::geefAanGebruiker(map);
    }
    return gekozen;
}

QString NsBestand::getyptPad(const QString& text)
{
    // mid(1) drops only the "~", so "~/bomen" keeps its slash behind the home folder. "~jan/bomen"
    // stays as typed.
    return text == u"~" || text.startsWith(u"~/") ? QDir::homePath() + text.mid(1) : text;
}

namespace
{
// A desktop's own file dialog adds no ending, or adds it after its question.
QString metExtensie(const QString& pad, const QString& filter)
{
    // "Boom (*.kwx *.xml)" gives "*.kwx" and "*.xml". Without a bracket lastIndexOf gives -1, and
    // the whole filter is split.
    const QStringList soorten =
        filter.mid(filter.lastIndexOf(u'(') + 1).remove(u')').split(u' ', Qt::SkipEmptyParts); // "*.kwx"
    const QString extensie = NsBestand::extensieUitPad(pad);
    const bool heeftSoort = soorten.contains(u'*' + extensie, Qt::CaseInsensitive) ||
                            (soorten.contains(QStringLiteral("*")) && !extensie.isEmpty());
    // mid(1) takes off the star: with "*.kwx" the name "boom.txt" becomes "boom.txt.kwx", while
    // "boom.KWX" stays.
    return heeftSoort || soorten.isEmpty() ? pad : pad + soorten.constFirst().mid(1);
}
} // namespace

QString NsBestand::kiesBewaarpad(QWidget* eigenaar, const Bewaarkeuze& keuze)
{
    QFileDialog dialoog(eigenaar, keuze.titel, mapUitPad(keuze.voorstel));
    dialoog.setObjectName(QStringLiteral("DlgBewaren"));
    dialoog.setAcceptMode(QFileDialog::AcceptSave);
    // The dialog would ask about the name before metExtensie has completed it; the loop below asks
    // about the final path.
    dialoog.setOption(QFileDialog::DontConfirmOverwrite);
    dialoog.setNameFilters(keuze.filters);
    dialoog.selectFile(bestandsnaamUitPad(keuze.voorstel));
    if (!keuze.uitleg.isEmpty())
        zetUitleg(dialoog, keuze.uitleg);
    // After a "no" the same dialog opens again, with what the user had filled in. Cancelling ends
    // the loop and gives the empty path.
    while (dialoog.exec() == QDialog::Accepted && !dialoog.selectedFiles().isEmpty()) {
        const QString pad = metExtensie(dialoog.selectedFiles().constFirst(), dialoog.selectedNameFilter());
        if (keuze.vraagtZelf && Bestandssysteem::bestaat(pad) &&
            !vraagJaNee(pad + ClsVertaler::vertaal(QStringLiteral(" bestaat al.")) + QStringLiteral("\r\n\r\n") +
                        ClsVertaler::vertaal(QStringLiteral("Wilt u het vervangen?"))))
            continue;
        Eigenmap::geefAanGebruiker(pad);
        return pad;
    }
    return {};
}

void NsBestand::zetUitleg(QFileDialog& dialoog, const QString& uitleg)
{
    if (!dialoog.layout())
        return;
    auto* label = new QLabel(uitleg, &dialoog);
    label->setTextFormat(Qt::PlainText); // it may hold a path
    label->setWordWrap(true);
    // A layout puts its menu bar above its content and outside its margins, so the label brings
    // those margins itself.
    label->setContentsMargins(dialoog.layout()->contentsMargins() - QMargins(0, 0, 0, 11));
    dialoog.layout()->setMenuBar(label);
}
