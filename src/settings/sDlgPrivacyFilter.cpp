/*
 * Asks the user whether the privacy filter must be applied before a report, a GEDCOM file or a
 * split-off tree is made. The caller passes one of the fixed questions and the value that stands
 * for "not applied", and gets back the choice, or nothing if the window was closed without one. No
 * window appears while the filter is off. From the window the user can change the settings or the
 * profile; if the filter turns out to be off after the settings, the question is answered with no.
 */
#include "sDlgPrivacyFilter.h"
#include "instellingentoepasser.h"
#include "nsInstellingen.h"
#include "nsProgrammaInstellingen.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "sDlgInstellingen.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/vensterplaats.h"
#include "ui_sDlgPrivacyFilter.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::PrivacyFilterDialog;

// Null at the start; the constructor does not fill it.
TDlgPrivacyFilter* DlgPrivacyFilter = nullptr;

// The questions are passed on in Dutch, since vraagPrivacyfilter translates them when it shows
// them.
const QString TDlgPrivacyFilter::rapportvraag =
    u"Het privacyfilter is actief. Daardoor worden mogelijk niet alle gegevens in het rapport opgenomen. "
    u"Moet bij het maken van het rapport rekening gehouden worden met het privacyfilter?"_s;
const QString TDlgPrivacyFilter::gedcomvraag =
    u"Het privacyfilter is actief. Daardoor worden mogelijk niet alle gegevens in het GEDCOM-bestand opgenomen. "
    u"Moet bij het maken van het GEDCOM-bestand rekening gehouden worden met het privacyfilter?"_s;
const QString TDlgPrivacyFilter::splitsvraag =
    u"Het privacyfilter is actief. Daardoor worden mogelijk niet alle gegevens in de af te splitsen stamboom "
    u"opgenomen. Moet bij het maken van de af te splitsen stamboom rekening gehouden worden met het privacyfilter?"_s;

TDlgPrivacyFilter::TDlgPrivacyFilter(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgPrivacyFilter)
{
    bouw(*ui);
    // Without a close button the user is led to one of the answers; vraagPrivacyfilter still
    // allows for another way out.
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    ui->Image1->setPixmap(pictogram("privacyfilter", NsStyle::schaal(41)));
    ui->imgIniFiles->setIcon(pictogram("profielen"));
    connect(ui->ButInstellingen, &QPushButton::clicked, this,
            veilig("ButInstellingenClick", [this] { wijzigInstellingen(); }));
    connect(ui->imgIniFiles, &QToolButton::clicked, this, veilig("imgIniFilesClick", [] {
                if (instellingentoepasser())
                    instellingentoepasser()->toonProfielmenu(QCursor::pos() - QPoint(20, 0));
            }));
}

TDlgPrivacyFilter::~TDlgPrivacyFilter() = default;

// An empty result means that the user gave no answer and differs from nietToegepast, so the caller
// must test for it before using the number.
std::optional<int> TDlgPrivacyFilter::vraagPrivacyfilter(const QString& vraag, int nietToegepast)
{
    if (!PreferencesPrivacy.Active)
        return nietToegepast;
    // Done at each question, because the limits may have changed since the window was last shown.
    toonGrenzen();
    ui->Memo->setText(ClsVertaler::vertaal(vraag));
    switch (ShowModal()) {
    case mrJa:
        return pfsToepassen;
    case mrNee:
        return nietToegepast;
    default: // whatever else closed it was no leave to publish everybody
        return std::nullopt;
    }
}

// The three labels read as one sentence: with 100 years the first becomes "100 jaar na geboorte
// of", and the last has no "of".
void TDlgPrivacyFilter::toonGrenzen()
{
    const auto grens = [](int jaren, const QString& sinds) {
        return QString::number(jaren) + u' ' + ClsVertaler::vertaal(sinds);
    };
    const QString of = u' ' + ClsVertaler::vertaal(u"of"_s);
    ui->LblGeboorte->setText(grens(PreferencesPrivacy.YearsAfterBirth, u"jaar na geboorte"_s) + of);
    ui->LblRelatie->setText(grens(PreferencesPrivacy.YearsAfterRelation, u"jaar na relatie"_s) + of);
    ui->LblOverlijden->setText(grens(PreferencesPrivacy.YearsAfterDeath, u"jaar na overlijden"_s));
    // With a single profile there is nothing to choose.
    ui->imgIniFiles->setVisible(telIniBestanden() > 1);
}

void TDlgPrivacyFilter::FormShow()
{
    ui->BtnJa->setFocus(); // Enter presses the focused button, and must not repeat an earlier "Nee"
    // The question differs each time, so the size is settled before the window is put in its
    // place.
    pasOmInhoud();
    zetOpPlaats(this, PrivacyFilterDialog);
}

void TDlgPrivacyFilter::FormClose(Sluitactie&)
{
    onthoudPlaats(this, PrivacyFilterDialog);
}

void TDlgPrivacyFilter::wijzigInstellingen()
{
    if (TDlgInstellingen::laatWijzigen(this, TDlgInstellingen::tabPrivacy, TDlgInstellingen::Daarna::toepassen))
        toonGrenzen();
    // Tested whatever laatWijzigen returned. With mrNee the caller gets nietToegepast, just as
    // when the filter had been off from the start.
    if (!PreferencesPrivacy.Active)
        zetModaalResultaat(mrNee);
}
