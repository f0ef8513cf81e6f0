/*
 * Searches chosen drives and folders on a thread and lists what is found, to be sorted, opened,
 * deleted or saved as text. Button1Click() builds the task from the controls and starts the
 * thread; its callbacks append to `rijen`, and zoekenKlaar() sorts them and gives the controls
 * back. Row 0 of the grid is the heading and row n shows rijen[n - 1], so a change of `rijen` must
 * be followed by toonRijen().
 */
#include "maintenance/sFrmStamboomZoeker.h"
#include "maintenance/clsThreadStamboomzoeker.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "ui_sFrmStamboomZoeker.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::FileSearch;

namespace
{
struct Kolom {
    const char16_t *kop, *voorbeeld; // the second always fits
};
// Indexed by GevondenBestand::Kolom, so the entries must follow the order of that enum.
constexpr Kolom kolommen[GevondenBestand::aantalKolommen] = {
    {u"Naam", u"Familie Jansen.kwsb"}, {u"Soort", u"Veiligh.Kopie"},    {u"Versie", u"Versie v"},
    {u"#Personen", u"#Personen v"},    {u"Datum", u"2000-00-00 00:00"}, {u"Map", u"Map"}};

QString kop(int kolom)
{
    return vertaald(QString::fromUtf16(kolommen[kolom].kop));
}
} // namespace

TFrmStamboomZoeker::TFrmStamboomZoeker(QWidget* eigenaar, std::vector<Schijf> alle)
    : ClsVensterbasis(eigenaar), ui(std::make_unique<Ui::FrmStamboomZoeker>()), schijven(std::move(alle)),
      paneelStatus(new QLabel), paneelVolgorde(new QLabel), paneelMap(new QLabel)
{
    bouw(*ui);
    zetVenstersoort(eVenstersoort::stamboomzoeker);
    paneelMap->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // a long path does not widen the window
    // Without this a path that looks like markup could be shown as rich text.
    paneelMap->setTextFormat(Qt::PlainText);
    for (QLabel* paneel : {paneelStatus, paneelVolgorde, paneelMap}) {
        paneel->setMinimumWidth(fontMetrics().horizontalAdvance(u"Onderbroken  "_s));
        // Only the folder panel gets a stretch of 1, so it takes the width that the other two
        // leave.
        ui->StatusBar1->addWidget(paneel, paneel == paneelMap);
    }
    bouwSchijven();
    bouwLijst();
    ui->Button1->setDefault(true);
    connect(ui->Button1, &QPushButton::clicked, this,
            veilig("TFrmStamboomZoeker::Button1Click", [this] { Button1Click(); }));
    connect(ui->Button2, &QPushButton::clicked, this,
            veilig("TFrmStamboomZoeker::Button2Click", [this] { Button2Click(); }));
    connect(ui->Button3, &QPushButton::clicked, this,
            veilig("TFrmStamboomZoeker::Button3Click", [this] { Button3Click(); }));
    connect(ui->Button5, &QPushButton::clicked, this,
            veilig("TFrmStamboomZoeker::Button5Click", [this] { Button5Click(); }));
    zetZoekend(false);
    // Comes after zetZoekend(false), which enables this button too: there is nothing to save
    // before a first search.
    ui->Button3->setEnabled(false);
    sorteer();
}

TFrmStamboomZoeker::~TFrmStamboomZoeker() = default;

// Gives a drive a check box in the grid of its group. The first of a group takes the box from the
// design, the others get a new one, four to a row: the sixth has `plaats` 5 and lands in row 1,
// column 1. Drives without a group, and those past the twentieth in one, get no box.
void TFrmStamboomZoeker::bouwSchijven()
{
    constexpr int perRij = 4, breedsteNaam = 130;
    constexpr std::size_t hoogstens = 20;
    const std::pair<QCheckBox*, QGridLayout*> ontworpen[] = {{ui->FixedCheck, ui->indelingFixedCheck},
                                                             {ui->RemovableCheck, ui->indelingRemovableCheck},
                                                             {ui->CdromCheck, ui->indelingCdromCheck},
                                                             {ui->RemoteCheck, ui->indelingRemoteCheck}};
    for (const Schijf& schijf : schijven) {
        if (schijf.groep == Schijf::geen || groepen[schijf.groep].size() == hoogstens)
            continue;
        const auto [eerste, indeling] = ontworpen[schijf.groep];
        const int plaats = int(groepen[schijf.groep].size());
        QCheckBox* vak = plaats == 0 ? eerste : new QCheckBox(ui->GroupBox1);
        if (plaats > 0)
            indeling->addWidget(vak, plaats / perRij, plaats % perRij);
        // Shortened at the left, so the end of a long path stays readable; the tooltip and
        // `groepen` keep it whole.
        vak->setText(alsBijschrift(fontMetrics().elidedText(schijf.pad, Qt::ElideLeft, breedsteNaam)));
        vak->setToolTip(schijf.pad);
        groepen[schijf.groep].emplace_back(vak, schijf.pad);
    }
    // A group without drives still shows its designed box, but disabled.
    for (std::size_t groep = 0; groep < groepen.size(); ++groep)
        ontworpen[groep].first->setEnabled(!groepen[groep].empty());
}

void TFrmStamboomZoeker::bouwLijst()
{
    Rooster* lijst = ui->ListView1;
    lijst->onTekst = [this](int kolom, int rij) {
        if (rij == 0)
            return kop(kolom);
        // Escaped, so that & or < in a name is not read as markup. A row past the end of `rijen`
        // gives an empty text.
        return std::size_t(rij) <= rijen.size() ? rijen[std::size_t(rij - 1)].tekst(kolom).toHtmlEscaped() : QString();
    };
    // The key of a row is its path, which stays the same when sorting moves the row.
    lijst->onSleutel = [this](int rij) {
        return std::size_t(rij) <= rijen.size() ? Rooster::Sleutel(0, rijen[std::size_t(rij - 1)].pad)
                                                : Rooster::Sleutel();
    };
    lijst->zetVorm(GevondenBestand::aantalKolommen, 1);
    lijst->zetKolomuitlijning(GevondenBestand::kolomPersonen, Qt::AlignRight);
    connect(lijst, &Rooster::kopGeklikt, this,
            veilig("TFrmStamboomZoeker::ListView1ColumnClick", [this](int kolom) { ListView1ColumnClick(kolom); }));
    connect(lijst, &Rooster::dubbelGeklikt, this,
            veilig("TFrmStamboomZoeker::ListView1DblClick", [this] { Button5Click(); }));
    connect(lijst, &Rooster::rijGekozen, this, veilig("TFrmStamboomZoeker::ListView1SelectItem", [this] {
                ui->Button5->setEnabled(gekozen() && gekozen()->kanOpenen());
            }));
}

void TFrmStamboomZoeker::FormShow()
{
    move(FileSearch.Left, FileSearch.Top);
    resize(FileSearch.Width, FileSearch.Height);
    constexpr int marge = 20;
    // A stored width counts only when it is larger than the sample text plus the margin: with a
    // sample of 90 pixels and a stored width of 50 the column becomes 110.
    for (int kolom = 0; kolom < GevondenBestand::aantalKolommen; ++kolom)
        ui->ListView1->zetKolombreedte(
            kolom,
            std::max<int>(FileSearch.ColumnWidth[std::size_t(kolom)],
                          fontMetrics().horizontalAdvance(QString::fromUtf16(kolommen[kolom].voorbeeld)) + marge));
}

void TFrmStamboomZoeker::FormDeactivate()
{
    // While maximized or minimized the last normal place stays stored, so the next FormShow()
    // doesn't take over the size of the whole screen.
    if (!isMaximized() && !isMinimized()) {
        FileSearch.Left = x();
        FileSearch.Top = y();
        FileSearch.Width = width();
        FileSearch.Height = height();
    }
    for (int kolom = 0; kolom < GevondenBestand::aantalKolommen; ++kolom)
        FileSearch.ColumnWidth[std::size_t(kolom)] = ui->ListView1->kolombreedte(kolom);
}

void TFrmStamboomZoeker::FormClose(Sluitactie& actie)
{
    actie = Sluitactie::geefVrij;
    FormDeactivate();
    // Frees the thread while the members that its callbacks use still exist.
    thread.reset();
}

bool TFrmStamboomZoeker::stopWerk()
{
    // Read before the click, which disables the button. It is enabled only during a search that
    // has not been stopped yet.
    const bool zoekt = ui->Button2->isEnabled();
    ui->Button2->click();
    return zoekt;
}

void TFrmStamboomZoeker::FormKeyDown(QKeyEvent* gebeurtenis)
{
    // Shift+Delete deletes a file only with the focus on the list; elsewhere the key keeps its
    // usual work.
    if (gebeurtenis->key() != Qt::Key_Delete || !(gebeurtenis->modifiers() & Qt::ShiftModifier) ||
        focusWidget() != ui->ListView1)
        return;
    gebeurtenis->accept();
    verwijderGekozen();
}

// ---- searching

QStringList TFrmStamboomZoeker::gekozenMappen() const
{
    QStringList mappen;
    if (ui->ChkStandaardlocatie->isChecked())
        mappen << NsKwistelFolder::geefGebruikersFolder() + u"Stambomen"_s;
    // Network drives count only while RemoteCheck is ticked as well, so that box can switch off
    // the whole group.
    for (std::size_t groep = 0; groep < groepen.size(); ++groep)
        for (const auto& [vak, pad] : groepen[groep])
            if (vak->isChecked() && (groep != Schijf::netwerk || ui->RemoteCheck->isChecked()))
                mappen << pad;
    const QString kopieen = NsBestand::zonderScheider(NsKwistelFolder::geefVeiligheidskopieFolder());
    if (ui->Veiligkopie->isChecked() && ui->ChkStandaardlocatie->isChecked() &&
        std::ranges::none_of(mappen, [&](const QString& map) { return Bestandssysteem::ligtIn(kopieen, map); }))
        mappen << kopieen;
    return mappen;
}

void TFrmStamboomZoeker::Button1Click()
{
    // Frees the previous thread first, so that it can't add rows to the list that is emptied next.
    thread.reset();
    rijen.clear();
    toonRijen();
    // Holds all drives, also those without a tick or a box, unlike gekozenMappen().
    QStringList grenzen;
    for (const Schijf& schijf : schijven)
        grenzen << schijf.pad;
    // The task is filled by position, so the order here must match that of Opdracht. The last path
    // stays empty when there is no valid temporary folder.
    thread = std::make_unique<ClsThreadStamboomzoeker>(ClsThreadStamboomzoeker::Opdracht{
        ui->Stambomen->isChecked(), ui->Veiligkopie->isChecked(), ui->Kwistel->isChecked(), gekozenMappen(), grenzen,
        tijdelijkeMap.isValid() ? tijdelijkeMap.path() : QString()});
    // The callbacks touch widgets and `rijen` without a lock, so they have to be called on the
    // main thread.
    thread->opGevonden = [this](const GevondenBestand& rij) {
        rijen.push_back(rij);
        toonRijen();
    };
    thread->opMap = [this](const QString& map) { paneelMap->setText(map); };
    thread->OnTerminate = [this] { zoekenKlaar(); };
    paneelStatus->setText(vertaald(u"Zoekt"_s));
    // Done before start(), so that zoekenKlaar() has the last word on the controls even when the
    // search ends at once.
    zetZoekend(true);
    thread->start();
}

void TFrmStamboomZoeker::Button2Click()
{
    paneelStatus->setText(vertaald(u"Onderbroken"_s));
    ui->Button2->setEnabled(false);
    thread->Terminate(); // its last call brings the controls back
}

void TFrmStamboomZoeker::zoekenKlaar()
{
    paneelStatus->setText(vertaald(u"Klaar"_s));
    paneelMap->setText(QString::number(rijen.size()) + u' ' + vertaald(u"bestanden gevonden."_s));
    // Rows were appended in the order in which they were found, so the chosen order is applied
    // again now.
    sorteer();
    zetZoekend(false);
}

void TFrmStamboomZoeker::zetZoekend(bool zoekend)
{
    // The list and Button5 are left out, so a file can be opened while the search goes on.
    for (QWidget* control : std::initializer_list<QWidget*>{ui->GroupBox1, ui->GroupBox2, ui->Button1, ui->Button3})
        control->setEnabled(!zoekend);
    ui->Button2->setEnabled(zoekend);
}

// ---- the list

const GevondenBestand* TFrmStamboomZoeker::gekozen() const
{
    // Row 3 gives rijen[2]; the heading, or no row at all, gives null. The pointer leads into
    // `rijen` and is good only until that vector changes, so callers copy what they need for
    // longer.
    const int rij = ui->ListView1->huidigeRij();
    return rij >= 1 && std::size_t(rij) <= rijen.size() ? &rijen[std::size_t(rij - 1)] : nullptr;
}

void TFrmStamboomZoeker::toonRijen()
{
    ui->ListView1->zetAantalRijen(int(rijen.size()) + 1);
    // The current row may now hold another file, or none, so the button is judged again.
    ui->Button5->setEnabled(gekozen() && gekozen()->kanOpenen());
}

void TFrmStamboomZoeker::ListView1ColumnClick(int kolom)
{
    // Compares with the old column, so it must come before the assignment below. The same column
    // again turns the order round; another one starts ascending.
    richting = kolom == sorteerkolom ? -richting : 1;
    sorteerkolom = kolom;
    sorteer();
}

void TFrmStamboomZoeker::sorteer()
{
    // A `richting` of -1 turns the sign, so a result of 1 becomes -1 and the order is reversed.
    // Equal rows give 0 either way, which keeps the comparison strict, as the sort requires, and
    // stable sorting leaves them in the order they had.
    std::stable_sort(rijen.begin(), rijen.end(), [this](const GevondenBestand& a, const GevondenBestand& b) {
        return richting * GevondenBestand::vergelijk(a, b, sorteerkolom) < 0;
    });
    paneelVolgorde->setText(kop(sorteerkolom) + (richting > 0 ? u" v"_s : u" ^"_s));
    toonRijen();
}

void TFrmStamboomZoeker::Button5Click()
{
    // A double click comes here too, whatever the state of Button5, so the test is repeated.
    if (gekozen() && gekozen()->kanOpenen())
        Q_EMIT openGevraagd(QString(gekozen()->pad)); // a copy: a search goes on adding rows
}

void TFrmStamboomZoeker::verwijderGekozen()
{
    if (!gekozen())
        return;
    const GevondenBestand rij = *gekozen(); // the list may grow and be sorted while the questions stand
    if (!rij.verwijder())
        return;
    // Matched by path and not by position, since the row may have moved; if the path is listed
    // more than once, all its rows go.
    std::erase_if(rijen, [&](const GevondenBestand& ander) { return ander.pad == rij.pad; });
    toonRijen();
}

void TFrmStamboomZoeker::Button3Click()
{
    const QString doel = NsBestand::kiesBewaarpad(
        this,
        {vertaald(u"Bewaar resultaat"_s),
         NsKwistelFolder::geefRapportuitvoerFolder() + u"Kwistel-bestandenlijst.txt"_s,
         {vertaald(u"Tekst of log bestanden"_s) + u" (*.txt *.log)"_s, vertaald(u"Alle bestanden"_s) + u" (*)"_s}});
    if (doel.isEmpty())
        return;
    if (NsBestand::weigerOpenStamboom(doel))
        return;
    QString lijst;
    // Writes one line for each file, in the order of the list, with tabs between the columns and a
    // line end after the last.
    for (const GevondenBestand& rij : rijen)
        for (int kolom = 0; kolom < GevondenBestand::aantalKolommen; ++kolom)
            lijst += rij.tekst(kolom) + (kolom + 1 < GevondenBestand::aantalKolommen ? u"\t"_s : u"\r\n"_s);
    try {
        // The text is written as UTF-16, two bytes for each unit, hence the size times 2: "ab"
        // takes 4 bytes.
        Bestandssysteem::vervangBestand(doel,
                                        QByteArray(reinterpret_cast<const char*>(lijst.utf16()), lijst.size() * 2));
    } catch (const Exception& fout) {
        toonFout(vertaald(u"Bestand kan niet gemaakt worden"_s) + u"\r\n\r\n"_s + fout.Message);
    }
}
