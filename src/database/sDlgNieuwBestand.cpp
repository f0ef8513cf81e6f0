/*
 * Asks for the path of a tree file and the folder for its media, and checks both before handing
 * them back. The caller picks a mode and sets the proposed paths, and FormShow copies these into
 * the fields. OK runs isGoed first, which may create folders, completes the tree path in its field
 * and asks about replacing; only then are the fields copied to the public members. The two
 * checkboxes steer it all, even when hidden, since they decide what is checked and what counts as
 * chosen.
 */
#include "sDlgNieuwBestand.h"
#include "clsDatabase.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sDlgNieuwBestand.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// Takes absolute folders only, and creates the folder when it isn't there yet. The length is
// tested first, so that nothing is created for a path that is refused for it.
bool isMapMogelijk(const QString& pad, const QString& map)
{
    return map.startsWith(u'/') && NsBestand::padLengteGeldig(pad) &&
           (Bestandssysteem::mapBestaat(map) || Bestandssysteem::maakMappen(map));
}

// The path that was filled in, without an ending of ours. What follows the dot of "Jansen 1.2" belongs to the name.
QString zonderStamboomextensie(const QString& pad)
{
    // "Jansen.KWB" loses its ending, as case doesn't matter here.
    const QStringList eigen = {u".kwsb"_s, u".kwb"_s, u".kwx"_s};
    return eigen.contains(NsBestand::extensieUitPad(pad), Qt::CaseInsensitive) ? NsBestand::zonderExtensie(pad) : pad;
}
} // namespace

TDlgNieuwBestand::TDlgNieuwBestand(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgNieuwBestand>())
{
    bouw(*ui);
    ui->butStamboom->setIcon(pictogram("map"));
    ui->butMateriaal->setIcon(pictogram("map"));
    // Lets a checkbox enable its field and button. The state is also set by hand, because toggled
    // only comes when the box changes.
    const auto koppel = [](QCheckBox* vak, QWidget* veld, QWidget* knop) {
        for (QWidget* control : {veld, knop}) {
            control->setEnabled(vak->isChecked());
            connect(vak, &QCheckBox::toggled, control, &QWidget::setEnabled);
        }
    };
    koppel(ui->chkStamboom, ui->edtStamboom, ui->butStamboom);
    koppel(ui->chkMateriaal, ui->edtMateriaal, ui->butMateriaal);
    connect(ui->edtStamboom, &QLineEdit::textChanged, this,
            [this](const QString& text) { ui->Button1->setEnabled(!text.trimmed().isEmpty()); });
    connect(ui->butStamboom, &QToolButton::clicked, this,
            veilig("TDlgNieuwBestand::butStamboomClick", [this] { butStamboomClick(); }));
    connect(ui->butMateriaal, &QToolButton::clicked, this,
            veilig("TDlgNieuwBestand::butMateriaalClick", [this] { butMateriaalClick(); }));
    connect(ui->Button1, &QPushButton::clicked, this,
            veilig("TDlgNieuwBestand::Button1Click", [this] { Button1Click(); }));
    // Comes after the connections, so that the boxes it sets also enable or disable their fields.
    zetModus();
}

TDlgNieuwBestand::~TDlgNieuwBestand() = default;

void TDlgNieuwBestand::zetMetStamboomKeuze(bool aan)
{
    metStamboomKeuze = aan;
    zetModus();
}

void TDlgNieuwBestand::zetAlleenStamboom(bool aan)
{
    alleenStamboom = aan;
    zetModus();
}

// Puts the window in line with both mode flags. It also resets the boxes to their starting state,
// so a mode has to be chosen before anything is ticked.
void TDlgNieuwBestand::zetModus()
{
    ui->chkStamboom->setVisible(metStamboomKeuze);
    ui->LblStamboom->setVisible(!metStamboomKeuze);
    // Ticked even where only the label is shown: isGoed and Button1Click go by the box, not by its
    // visibility.
    ui->chkStamboom->setChecked(true);
    ui->chkMateriaal->setChecked(false);
    for (QWidget* control : std::initializer_list<QWidget*>{ui->chkMateriaal, ui->edtMateriaal, ui->butMateriaal})
        control->setVisible(!alleenStamboom);
    ui->LblHeader->setText(alleenStamboom ? u"Geef locatie voor bestand"_s : u"Geef locatie voor de bestanden"_s);
    ui->LblUitleg->setText(u"Foto's en ander materiaal komen alleen mee terug als u Materiaal aanvinkt."_s);
    ui->LblUitleg->setVisible(metStamboomKeuze);
}

// Call this after the other two mode methods, if at all together: their zetModus would tick the
// tree again and show its box or label.
void TDlgNieuwBestand::zetAlleenMateriaal()
{
    setWindowTitle(u"Map voor materiaal"_s);
    setProperty("HelpContext", 11440000);
    ui->LblHeader->setText(u"In welke map komen de foto's en het andere materiaal van deze stamboom?"_s);
    // Unticked, so that isGoed skips the checks of the tree path and never asks to replace a file.
    ui->chkStamboom->setChecked(false);
    ui->chkMateriaal->setChecked(true);
    for (QWidget* control : std::initializer_list<QWidget*>{ui->chkStamboom, ui->LblStamboom, ui->edtStamboom,
                                                            ui->butStamboom, ui->chkMateriaal})
        control->hide();
}

void TDlgNieuwBestand::FormShow()
{
    // Without a proposal the media go in a folder beside the tree file.
    if (materiaalMap.isEmpty())
        materiaalMap = NsBestand::mapUitPad(stamboomBestand) + vertaald(u"Materiaal"_s);
    ui->edtStamboom->setText(stamboomBestand);
    ui->edtMateriaal->setText(materiaalMap);
    (ui->edtStamboom->isHidden() ? ui->edtMateriaal : ui->edtStamboom)->setFocus();
    // Whoever types gives the tree another name, in the same folder. Entering the field selects all of it.
    const qsizetype begin = NsBestand::mapUitPad(stamboomBestand).size(),
                    eind = zonderStamboomextensie(stamboomBestand).size();
    // Waits for the event loop, so that this selection comes after the one made on entering the
    // field. For "/home/x/Jansen.kwsb" begin is 8 and eind 14, which selects "Jansen". Both are
    // copied, as FormShow has returned by then.
    QTimer::singleShot(0, ui->edtStamboom, [=, this] {
        if (ui->edtStamboom->text() == stamboomBestand) // nobody typed yet
            ui->edtStamboom->setSelection(int(begin), int(eind - begin));
    });
}

void TDlgNieuwBestand::butMateriaalClick()
{
    // The member itself is handed over, so a later pick starts from the folder picked before and
    // not from typed text.
    if (NsBestand::kiesMap(this, materiaalMap))
        ui->edtMateriaal->setText(materiaalMap);
}

void TDlgNieuwBestand::butStamboomClick()
{
    // The OK button of this window asks whether to replace a file.
    const QString pad = NsBestand::kiesBewaarpad(this, {vertaald(u"Geef locatie en naam van de nieuwe stamboom..."_s),
                                                        NsBestand::mapUitPad(stamboomBestand) + u"familie"_s,
                                                        {u"Kwistel (*.kwsb)"_s},
                                                        {},
                                                        false});
    // No path was picked: what stands in the field stays.
    if (!pad.isEmpty())
        ui->edtStamboom->setText(pad);
}

void TDlgNieuwBestand::Button1Click()
{
    // Has to come before the fields are read, because it replaces the tree path in its field by
    // the full one with its ending.
    if (!isGoed()) {
        // Takes the answer back, so that the user can correct the entry.
        zetModaalResultaat(mrGeen);
        return;
    }
    stamboomBestand = NsBestand::zonderScheider(ui->edtStamboom->text());
    materiaalMap = NsBestand::getyptPad(ui->edtMateriaal->text());
    // An empty folder must stay empty, since the test for materiaalGekozen goes by that.
    if (!materiaalMap.isEmpty())
        materiaalMap = NsBestand::metScheider(materiaalMap);
    // The paths are handed back even when their box is not ticked; these two flags tell the caller
    // which of them to use.
    materiaalGekozen = !materiaalMap.isEmpty() && ui->chkMateriaal->isChecked();
    stamboomGekozen = !stamboomBestand.isEmpty() && ui->chkStamboom->isChecked();
}

// Tells the user what is wrong, and asks before a file is replaced.
bool TDlgNieuwBestand::isGoed()
{
    const auto weiger = [](const QString& reden) {
        toonFout(reden);
        return false;
    };
    const QString ingevuld = NsBestand::getyptPad(ui->edtStamboom->text()),
                  materiaal = NsBestand::getyptPad(ui->edtMateriaal->text());
    if (ui->chkStamboom->isChecked()) {
        if (!NsBestand::isGeldigeBestandsnaam(ingevuld))
            return weiger(u"Bestandsnaam ontbreekt of is onjuist"_s);
        // The typed path may be relative, so the folder is taken from the full one.
        if (!isMapMogelijk(ingevuld, NsBestand::mapUitPad(NsBestand::volledigPad(ingevuld))))
            return weiger(u"Padnaam stamboombestand te lang of onjuist"_s);
    }
    if (ui->chkMateriaal->isChecked() && !isMapMogelijk(materiaal, materiaal))
        return weiger(u"Padnaam materiaal te lang of onjuist"_s);

    if (!ui->chkStamboom->isChecked())
        return true; // no tree file will be written
    // "Jansen.kwb" becomes "Jansen.kwsb", and "Jansen 1.2" becomes "Jansen 1.2.kwsb". The field
    // shows the result, so the user sees which file the questions are about.
    const QString pad = zonderStamboomextensie(NsBestand::volledigPad(ingevuld)) + u".kwsb"_s;
    ui->edtStamboom->setText(pad);
    if (const QString bezwaar = NsBestand::bezwaarOpenStamboom(pad); !bezwaar.isEmpty())
        return weiger(bezwaar + u"\r\n\r\n"_s + vertaald(u"Sluit die stamboom eerst, of kies hier een andere naam."_s));

    // A .kwb file of the same name is asked about too, though the new file has another ending.
    // When both exist, the question names only the .kwsb file.
    const QString ouder = NsBestand::zonderExtensie(pad) + u".kwb"_s;
    const bool bestaat = Bestandssysteem::bestaat(pad);
    if (!bestaat && !Bestandssysteem::bestaat(ouder))
        return true;
    const QString vraag = bestaat
                              ? pad + vertaald(u" bestaat al."_s) + u"\r\n\r\n"_s + vertaald(u"Wilt u het vervangen?"_s)
                              : ouder + vertaald(u" bestaat al en wordt overschreven door "_s) + pad + u". \r\n\r\n"_s +
                                    vertaald(u"Wilt u doorgaan?"_s);
    if (!vraagJaNee(vraag))
        return false;
    // Done only after the user agreed, so a refusal leaves the attributes as they were.
    NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
    return vervangen = true;
}
