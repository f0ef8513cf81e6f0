/*
 * Shows under the main window when the current person was added and changed, that person's
 * internal number, a hint about the mouse buttons and the progress of longer work. bouwStatusbalk
 * must run before the other methods, which use the labels and the progress bar that it makes.
 * Status tips come in through event and go to DoHint, while messages about finished work come in
 * through a signal of boomsignalen. Progress runs from startVoortgang through zetVoortgang to
 * stopVoortgang, which hides the bar again.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/tColor.h"
#include "platform/vensters/cursors.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// These values index both paneelnamen and statuspanelen. The labels are made in the order of the
// names, so a new panel needs the same place in both lists, before aantalPanelen.
enum Paneel { nieuw, wijzig, id, interactie, aantalPanelen };
constexpr const char* paneelnamen[aantalPanelen] = {"Nieuw", "Wijzig", "ID", "Interactie"};

// Gives the translated word, the date and the time in minutes, parted by spaces. Without a date
// the result is empty, even if there is a time; with a time of 0 it ends after the date.
QString stempel(const QString& woord, std::uint32_t datum, std::uint32_t tijd)
{
    if (datum == 0)
        return {};
    QString text = ClsVertaler::vertaal(woord) + u' ' + ClsDatum(datum).datumNaarTekst();
    if (tijd)
        text += u' ' + ClsTijd(tijd).tijdNaarTekst(tfMinuten);
    return text;
}
} // namespace

void TFrmPersoon::bouwStatusbalk()
{
    StatusBar = new QStatusBar(this);
    StatusBar->setObjectName(u"StatusBar"_s);
    StatusBar->setSizeGripEnabled(false);
    for (const char* naam : paneelnamen) {
        auto* paneel = new QLabel(StatusBar);
        paneel->setObjectName(QLatin1String(naam));
        paneel->setForegroundRole(QPalette::Shadow); // the soft text colour
        paneel->setContentsMargins(NsStyle::schaal(8), 0, NsStyle::schaal(8), 0);
        StatusBar->addWidget(paneel);
        statuspanelen.push_back(paneel);
    }
    Progress = new QProgressBar(StatusBar);
    Progress->setObjectName(u"Progress"_s);
    Progress->setTextVisible(false);
    Progress->setFixedSize(NsStyle::schaal(100), NsStyle::schaal(8));
    Progress->hide();
    // A permanent widget stays in sight while a temporary message covers the labels.
    StatusBar->addPermanentWidget(Progress);
    layout()->addWidget(StatusBar);
    connect(&boomsignalen(), &Boomsignalen::meldAfgerond, StatusBar, [this](const QString& tekst) {
        // In milliseconds, so the message stands for 30 seconds before the labels come back,
        // unless another message replaces it.
        constexpr int leestijd = 30'000;
        StatusBar->showMessage(tekst, leestijd);
    });
    StatusBar->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(StatusBar, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::pupReferentiePopup",
                   [this](const QPoint& plaats) { pupReferentiePopup(StatusBar->mapToGlobal(plaats)); }));
}

void TFrmPersoon::toonStatusbalk()
{
    // Everything is emptied first, the mouse hint too, so that nothing of the previous person
    // remains when nobody is shown.
    for (QLabel* paneel : statuspanelen)
        paneel->clear();
    if (huidigePersoon && huidigePersoon->persoon.idGet() != 0) {
        const ClsPersoon& persoon = huidigePersoon->persoon;
        QString toegevoegd = stempel(u"Toegevoegd"_s, persoon.aanmaakdatumGet(), persoon.aanmaaktijdGet());
        if (!toegevoegd.isEmpty() && persoon.aanmaaksoortGet() == amImport)
            toegevoegd += u"  (GEDCOM)"_s;
        statuspanelen[nieuw]->setText(toegevoegd);
        statuspanelen[wijzig]->setText(
            stempel(u"Gewijzigd"_s, persoon.wijzigingsdatumGet(), persoon.wijzigingstijdGet()));
        statuspanelen[id]->setText(ClsVertaler::vertaal(u"Intern#"_s) + u": "_s +
                                   buitenwereld().locale().toString(persoon.idGet()));
    }
    // One person before or after this one in the history is enough to announce the right mouse
    // button. The tooltip follows the history alone; the cursor also needs ShowHint.
    const bool metHistorie = !vorigePersonen.empty() || !volgendePersonen.empty();
    StatusBar->setToolTip(
        metHistorie ? ClsVertaler::vertaal(u"Gebruik rechtermuisknop om naar eerder geselecteerde persoon te gaan"_s)
                    : QString());
    if (metHistorie && PreferencesScreenMain.ShowHint)
        StatusBar->setCursor(cursorRechterknop());
    else
        StatusBar->unsetCursor();
}

// The second half of a hint names the mouse button that does something there.
void TFrmPersoon::DoHint(const QString& hint)
{
    // Only the first character counts: "3..." gives the picture of the right button, another digit
    // that of the left one, and any other text clears the panel. The test for an empty hint must
    // come first, since at(0) needs a character.
    const bool isNummer = !hint.isEmpty() && hint.at(0).isDigit();
    const int hoogte = statuspanelen[interactie]->fontMetrics().height(); // a higher one would move the whole window
    if (isNummer && PreferencesScreenMain.ShowHint)
        statuspanelen[interactie]->setPixmap(pictogram(hint.startsWith(u'3') ? "muisrechts" : "muislinks", hoogte));
    else
        statuspanelen[interactie]->clear();
}

void TFrmPersoon::kleurVoortgangspaneel()
{
    QPalette palet = Progress->palette();
    palet.setColor(QPalette::Base, naarQColor(PreferencesScreen.ColorSecondary));
    palet.setColor(QPalette::Highlight, naarQColor(PreferencesScreen.ColorSelection));
    Progress->setPalette(palet);
}

void TFrmPersoon::startVoortgang(int maximum)
{
    // The maximum is at least 1, because Qt shows a range of 0 to 0 as a busy indicator without an
    // end. startVoortgang(0) thus gives an empty bar from 0 to 1.
    Progress->setRange(0, std::max(1, maximum));
    Progress->setValue(0);
    Progress->show();
}

void TFrmPersoon::zetVoortgang(int positie)
{
    Progress->setValue(positie);
}

void TFrmPersoon::stopVoortgang()
{
    Progress->hide();
}

bool TFrmPersoon::event(QEvent* gebeurtenis)
{
    // The tip ends here and does not reach the base class, so its text with the leading digit is
    // not handled a second time.
    if (gebeurtenis->type() == QEvent::StatusTip) {
        DoHint(static_cast<QStatusTipEvent*>(gebeurtenis)->tip());
        return true;
    }
    return ClsVensterbasis::event(gebeurtenis);
}
