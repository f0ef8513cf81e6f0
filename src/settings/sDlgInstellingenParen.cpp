// The controls of the settings dialog with the preferences that they show, and the way to and fro.
#include "dates/clsDatum.h"
#include "dates/datuminvoer.h"
#include "nsInstellingen.h"
#include "nsKwistelFolder.h"
#include "platform/bestandssysteem.h"
#include "platform/metreden.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "sDlgInstellingen.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/vensters/kiesMap.h"
#include "ui_sDlgInstellingen.h"
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace
{
// The limit of a field is for what the user types: a longer text of the file is kept whole.
void vulVeld(QLineEdit* veld, const QString& tekst)
{
    // setMaxLength comes first because QLineEdit cuts the text given to setText to the limit in
    // force at that moment. The limit is raised where needed and never lowered: with a limit of 4,
    // a text of 6 characters makes it 6, while a text of 3 leaves it at 4.
    veld->setMaxLength(std::max(veld->maxLength(), int(tekst.size())));
    veld->setText(tekst);
}
} // namespace

// Builds the rows afresh on each call, with pointers straight into the preference objects, so
// writing through a row changes the preference itself although the method is const.
// instellingenNaarScherm and schermNaarInstellingen walk the same rows: one new row here serves
// both loading and saving.
std::vector<TDlgInstellingen::Vakje> TDlgInstellingen::vakjes() const
{
    auto& Rapport = PreferencesReport;
    auto& Tekst = PreferencesReportText;
    auto& Grafisch = PreferencesReportGraphic;
    auto& Scherm = PreferencesScreen;
    auto& Hoofd = PreferencesScreenMain;
    auto& Gedcom = PreferencesGedcom;
    auto& MyHeritage = PreferencesOnlineServicesMyHeritage;
    // Radio buttons that exclude one another are set from top to bottom, so the later row wins if
    // the preferences of both are true. On saving, each button writes its own bool; a pair such as
    // RadGeneratie and RadTak is therefore kept as two preferences, not as one choice.
    return {
        {ui->ChkUpdate, &PreferencesMain.CheckForUpdates},
        {ui->ChkHint, &Hoofd.ShowHint},

        {ui->ChkKAantal, &Rapport.GenerationLimit},
        {ui->ChkKLijnMan, &Rapport.LineMale},
        {ui->ChkKLijnVrouw, &Rapport.LineFemale},
        {ui->ChkRapportZekerheid, &Rapport.PublishReliability},
        {ui->RadHedenVerleden, &Rapport.PresentToPast},
        {ui->RadVerledenHeden, &Rapport.PastToPresent},
        {ui->ChkKCode, &Rapport.PublishCode},
        {ui->ChkKIndex, &Rapport.PublishIndex},
        {ui->ChkGNumOp, &Rapport.NumberingConsecutive},
        {ui->ChkGNumSub, &Rapport.NumberingSub},
        {ui->ChkGNumRom, &Rapport.NumberingRomain},
        {ui->ChkGendex, &Rapport.Gendex},

        {ui->ChkGeregistreerdeVoorouders, &Grafisch.PublishRegisteredAncestors},
        {ui->ChkKwartiernummer, &Grafisch.PublishPedigreeNumber},
        {ui->ChkKwartierherhaling, &Grafisch.PublishPedigreeRepeat},
        {ui->ChkGeslachtsaanduiding, &Grafisch.PublishGender},
        {ui->_PREFDATA, &Grafisch.PublishDescendantDateAndPlace},

        {ui->chkOvl, &Tekst.CheckDeath},
        {ui->ChkDateDayName, &Tekst.NameOfDay},
        {ui->ChkDateMonthName, &Tekst.NameOfMonth},
        {ui->RadGeneratie, &Tekst.DescendentsGeneration},
        {ui->RadTak, &Tekst.DescendentsBranch},
        {ui->ChkKFoto, &Tekst.PublishImage},
        {ui->ChkFotoSingle, &Tekst.PublishSingleImage},
        {ui->ChkPREFPHOTPART, &Tekst.PublishImagePartner},
        {ui->ChkKKinderen, &Tekst.PublishChildren},
        {ui->ChkKBron, &Tekst.PublishSource},
        {ui->ChkKGetuigen, &Tekst.PublishWitness},
        {ui->ChkLeeftijdsoverzicht, &Tekst.PublishAgeSummary},
        {ui->chkSecret, &Tekst.PublishSecretText},
        {ui->ChkKNotPersoon, &Tekst.PublishNotePerson},
        {ui->ChkKNotGeboorte, &Tekst.PublishNoteBirth},
        {ui->ChkKNotHuwelijk, &Tekst.PublishNoteMarriage},
        {ui->ChkKNotOverlijden, &Tekst.PublishNoteDeath},
        {ui->ChkNotDiversen, &Tekst.PublishNotePublish},
        {ui->ChkKAdres, &Tekst.PublishAddress},
        {ui->ChkKBeroep, &Tekst.PublishOccupation},
        {ui->ChkFunctie, &Tekst.PublishFunction},
        {ui->ChkHeerlijkheid, &Tekst.PublishLordship},
        {ui->ChkOnderscheiding, &Tekst.PublishDecoration},
        {ui->ChkOpleiding, &Tekst.PublishEducation},
        {ui->ChkPredikaat, &Tekst.PublishPredicate},
        {ui->ChkReligie, &Tekst.PublishReligion},
        {ui->ChkTitel, &Tekst.PublishTitle},
        {ui->ChkVermelding, &Tekst.PublishMention},
        {ui->ChkKOverig, &Tekst.PublishAdditional},
        {ui->ChkTekstKwartierherhaling, &Tekst.PedigreeRepeat},

        {ui->chkLijst, &Scherm.ColorIncludeLists},
        {ui->ChkAanduidingNotitieTab, &Scherm.ShowTabNote},
        {ui->ChkAanduidingBestandTab, &Scherm.ShowTabFile},
        {ui->ChkAanduidingFeitenTab, &Scherm.ShowTabFact},
        {ui->ChkAanduidingTodoTab, &Scherm.ShowTabTodo},
        {ui->ChkAanduidingNotitieLijst, &Scherm.ShowListNote},
        {ui->ChkAanduidingBestandLijst, &Scherm.ShowListFile},
        {ui->ChkAanduidingFeitenLijst, &Scherm.ShowListFact},
        {ui->ChkAanduidingTodoLijst, &Scherm.ShowListTodo},
        {ui->ChkAanduidingNotitiePersoon, &Scherm.ShowPersonNote},
        {ui->ChkAanduidingBestandPersoon, &Scherm.ShowPersonFile},
        {ui->ChkAanduidingFeitenPersoon, &Scherm.ShowPersonFact},
        {ui->ChkAanduidingTodoPersoon, &Scherm.ShowPersonTodo},

        {ui->ChkDtbVast, &Hoofd.ShowBaptismAndBurialDate},
        {ui->ChkZekerheid, &Hoofd.ShowReliability},
        {ui->ChkGeslacht, &Hoofd.ShowGender},
        {ui->ChkVisLeeftijd, &Hoofd.ChronologyVisible},
        {ui->ChkAutoTab, &Hoofd.AutomaticTab},
        {ui->ChkVerwantGraad, &Hoofd.ShowRelationshipWithoutDescription},
        {ui->ChkVisMateriaal, &Hoofd.ShowImages},
        {ui->ChkVisNotitie, &Hoofd.ShowNote},
        {ui->ChkVisPersonenlijst, &Hoofd.ShowPersons},
        {ui->ChkVisThumbnail, &Hoofd.ShowThumbnail},
        {ui->ChkVisBronnenlijst, &PreferencesScreenSource.ShowSources},

        {ui->chkPrivacy, &PreferencesPrivacy.Active},
        {ui->chkPrivacyNiets, &PreferencesPrivacy.PublishNothing},
        {ui->chkPrivacyNaam, &PreferencesPrivacy.PublishName},
        {ui->chkPrivacyAanduiding, &PreferencesPrivacy.PublishText},

        {ui->ChkGedcom551, &Gedcom.ExportAs551},
        {ui->ChkGedcomUitbreidingen, &Gedcom.ExportNonStandardTags},
        {ui->ChkGedcomBeveiligdeTekst, &Gedcom.ExportSecretText},
        {ui->ChkGedcomBeveiligdeTekstZonderMarkering, &Gedcom.ExportSecretTextWithoutMarks},
        {ui->ChkGedcomBron, &Gedcom.ExportSource},
        {ui->ChkGedcomCode, &Gedcom.ExportCode},
        {ui->ChkGedcomGetuigen, &Gedcom.ExportWitness},
        {ui->ChkGedcomMateriaal, &Gedcom.ExportImage},
        {ui->_PREFGEDCPHOTPRIV, &Gedcom.ImagePublic},
        {ui->_PREFGEDCONEPHOT, &Gedcom.ImageOne},
        {ui->_PREFGEDCPHOTCOPY, &Gedcom.ImageCopy},
        {ui->ChkGedcomNotitieGeboorte, &Gedcom.ExportNoteBirth},
        {ui->ChkGedcomNotitieOverlijden, &Gedcom.ExportNoteDeath},
        {ui->ChkGedcomNotitiePersoon, &Gedcom.ExportNotePerson},
        {ui->ChkGedcomNotitieDiversen, &Gedcom.ExportNotePublish},
        {ui->ChkGedcomNotitieRelatie, &Gedcom.ExportNoteRelation},
        {ui->ChkGedcomVoorvoegselApart, &Gedcom.UseSpfx},
        {ui->ChkGedcomFeitAdres, &Gedcom.ExportFactAddress},
        {ui->ChkGedcomFeitBeroep, &Gedcom.ExportFactOccupation},
        {ui->ChkGedcomFeitFunctie, &Gedcom.ExportFactFunction},
        {ui->ChkGedcomFeitHeerlijkheid, &Gedcom.ExportFactLordship},
        {ui->ChkGedcomFeitOnderscheiding, &Gedcom.ExportFactDecoration},
        {ui->ChkGedcomFeitOpleiding, &Gedcom.ExportFactEducation},
        {ui->ChkGedcomFeitPredikaat, &Gedcom.ExportFactPredicate},
        {ui->ChkGedcomFeitReligie, &Gedcom.ExportFactReligion},
        {ui->ChkGedcomFeitTitel, &Gedcom.ExportFactTitle},
        {ui->ChkGedcomFeitVermelding, &Gedcom.ExportFactMention},
        {ui->ChkGedcomFeitOverig, &Gedcom.ExportFactAdditional},

        {ui->ChkBestandscontrole, &PreferencesBackup.Reindex},
        {ui->ChkCopyAfsluiten, &PreferencesBackup.BackupOnExit},
        {ui->ChkInclusiefMateriaal, &PreferencesBackup.Files},

        {ui->ChkTabOnlineInformatie, &PreferencesOnlineServices.UseOnlineServices},
        {ui->ChkVusko, &PreferencesOnlineServices.UseMyHeritage},
        {ui->chkPrivacyOnline, &PreferencesOnlineServices.PrivacyFilter},
        {ui->ChkMatchConfirmed, &MyHeritage.MatchesConfirmed},
        {ui->ChkMatchPending, &MyHeritage.MatchesPending},
        {ui->ChkMatchRejected, &MyHeritage.MatchesRejected},
        {ui->ChkOffline, &MyHeritage.MyHeritageOffline},
        {ui->ChkCallMMAPIFromKwistel, &MyHeritage.CallMyHeritageFromKwistel},

        {ui->ChkSimuleerProductieversie, &PreferencesTest.SimulatieProduction},
        {ui->ChkSimuleerXP, &PreferencesTest.SimulateXP},
        {ui->ChkCodeSite, &PreferencesTest.CodeSite},
        {ui->ChkMyHeritageMonitor, &PreferencesTest.MyHeritageMonitor},
    };
}

// The preference holds the position in the list, not the text of the item. Moving or inserting
// items in one of these lists therefore changes the meaning of a number that was stored before.
std::vector<TDlgInstellingen::Keuze> TDlgInstellingen::keuzes() const
{
    return {
        {ui->CmbKarakterset, &PreferencesGedcom.CharacterSet},
        {ui->CmbMatchtype, &PreferencesOnlineServicesMyHeritage.Type},
    };
}

// These texts go to and fro unchanged: no trimming, no check, and an emptied field is stored as an
// empty text. A field that needs a default or a check belongs in one of the other tables.
std::vector<TDlgInstellingen::Tekstveld> TDlgInstellingen::tekstvelden() const
{
    auto& Zekerheid = PreferencesReport.ReliabilityText;
    auto& Gebruiker = PreferencesUser;
    return {
        {ui->EdtZeker0, &Zekerheid[0]},
        {ui->EdtZeker1, &Zekerheid[1]},
        {ui->EdtZeker2, &Zekerheid[2]},
        {ui->EdtZeker3, &Zekerheid[3]},
        {ui->edtOvlTekst, &PreferencesReportText.CheckDeathText},
        {ui->edtAanduiding, &PreferencesPrivacy.TextToPublish},
        {ui->edtNaam, &Gebruiker.Name},
        {ui->edtStraat, &Gebruiker.Street},
        {ui->edtPostcode, &Gebruiker.Zip},
        {ui->edtPlaats, &Gebruiker.Place},
        {ui->edtProvincie, &Gebruiker.County},
        {ui->edtLand, &Gebruiker.Land},
        {ui->edtTelefoon, &Gebruiker.Telephone},
        {ui->edtFax, &Gebruiker.Fax},
        {ui->edtEmail, &Gebruiker.Email},
        {ui->edtWeb, &Gebruiker.WWW},
    };
}

// The third member of a row corrects the number on the way back to the preference, after the text
// has been read. It is not applied when the field is filled, so a stored number outside the range
// is first shown as it is and corrected at the next save.
std::vector<TDlgInstellingen::Getalveld> TDlgInstellingen::getalvelden() const
{
    // For fields where any whole number may stand, negative ones included.
    const auto vrij = [](int getal) { return getal; };
    const auto vanafNul = [](int getal) { return std::max(getal, 0); };
    const auto vanafTwee = [](int getal) { return std::max(getal, 2); };
    // Keeps the number of generations within 1 to 99: 0 becomes 1 and 150 becomes 99.
    const auto generaties = [](int getal) { return std::clamp(getal, 1, 99); };
    // Zero and negative sizes both become 10, so 0 and -5 give 10 while 1 stays 1. vulOverige
    // shows the same 10 for a stored 0.
    const auto fotomaat = [](int getal) { return getal > 0 ? getal : 10; };
    // Only 0 is replaced, by 1; other numbers pass unchanged.
    const auto kopieen = [](int getal) { return getal == 0 ? 1 : getal; };
    return {
        {ui->KGeslachten, &PreferencesReport.GenerationAmount, generaties},
        {ui->EdtGrafischBreed, &PreferencesReportGraphic.ImageWidth, vrij},
        {ui->EdtGrafischVoorgeslacht, &PreferencesReportGraphic.AncestorsGenerations, vanafTwee},
        {ui->EdtGrafischNageslacht, &PreferencesReportGraphic.DescendantGenerations, vanafTwee},
        {ui->edtOvlLeeftijd, &PreferencesReportText.CheckDeathAge, vanafNul},
        {ui->EdtFotoBreedte, &PreferencesReportText.ImageWidth, fotomaat},
        {ui->EdtFotoHoogte, &PreferencesReportText.ImageHeight, fotomaat},
        {ui->edtPrivacyOverlijden, &PreferencesPrivacy.YearsAfterDeath, vrij},
        {ui->edtPrivacyRelatie, &PreferencesPrivacy.YearsAfterRelation, vrij},
        {ui->edtPrivacyGeboorte, &PreferencesPrivacy.YearsAfterBirth, vrij},
        {ui->EdtCopyMax, &PreferencesBackup.BackupMaximum, kopieen},
        {ui->MHErrorcode, &PreferencesOnlineServicesMyHeritage.MyHeritageError, vrij},
    };
}

// A button cannot give its colour back as a text field gives its text. On saving, the colour is
// therefore looked up in werkkleuren with the button as key, so a button in this table needs its
// entry there by then.
std::vector<TDlgInstellingen::Kleurknop> TDlgInstellingen::kleurknoppen() const
{
    return {
        {ui->ButActief, &PreferencesScreen.ColorStandard},
        {ui->ButVoorouders, &PreferencesScreen.ColorAncestors},
        {ui->ButReferentie, &PreferencesScreen.ColorTreeRoot},
        {ui->ButNageslacht, &PreferencesScreen.ColorDescendants},
        {ui->ButSelBack, &PreferencesScreen.ColorSelection},
        {ui->ButSelFront, &PreferencesScreen.ColorFrame},
        {ui->ButColInput, &PreferencesScreen.ColorSecondary},
        {ui->ButColEdit, &PreferencesScreen.ColorPrimary},
        {ui->ButGrafischMan, &PreferencesReportGraphic.ColorMale},
        {ui->ButGrafischVrouw, &PreferencesReportGraphic.ColorFemale},
        {ui->ButGrafischMV, &PreferencesReportGraphic.ColorUnknown},
    };
}

// The preference holds a date as a number and the field shows it as text. That conversion does not
// always work in both directions, which is why these fields have a table of their own and are
// saved only after the user has typed in them.
std::vector<TDlgInstellingen::Datumveld> TDlgInstellingen::datumvelden() const
{
    return {
        {ui->GeboorteNa, &PreferencesScreenCalendar.BornAfter},
        {ui->OverlijdenNa, &PreferencesScreenCalendar.DiedAfter},
    };
}

// The preferences in these rows also know their own default through standaardwaarde(), which
// schermNaarInstellingen uses when the user has emptied the field.
std::vector<TDlgInstellingen::Sjabloon> TDlgInstellingen::sjablonen() const
{
    auto& Pad = PreferencesReportPath;
    return {
        {ui->edtSjabloonVG, ui->ButsjabloonVG, &Pad.TextAncestor},
        {ui->edtSjabloonPersoon, ui->ButSjabloonPersoon, &Pad.TextTreeRoot},
        {ui->edtSjabloonNG, ui->ButSjabloonNG, &Pad.TextDecendant},
        {ui->edtSjabloonGrafischVG, ui->ButSjabloonGrafischVG, &Pad.GraphicAncestor},
        {ui->edtSjabloonGrafischNG, ui->ButSjabloonGrafischNG, &Pad.GraphicDecendant},
    };
}

// The last member is the function itself, not its result. It is called anew at each use and so
// answers for the preference as it stands then; maakMappen depends on this when it clears the
// preference for a moment to learn the usual folder.
std::vector<TDlgInstellingen::Map> TDlgInstellingen::mappen() const
{
    return {
        {ui->EdtMapOverzichten, ui->ButMapOverzichten, &PreferencesReportPath.Report,
         NsKwistelFolder::geefRapportuitvoerFolder},
        {ui->EdtMapSjablonen, ui->ButMapSjablonen, &PreferencesReportPath.ReportAndPlugin,
         NsKwistelFolder::geefInvoegtoepassingenFolder},
        {ui->EdtMapVeiligheidskopie, ui->ButMapVeiligheidskopie, &PreferencesBackup.BackupFolder,
         NsKwistelFolder::geefVeiligheidskopieFolder},
    };
}

// Fills the whole dialog from the preferences. The tables come first, then vulOverige, which
// corrects some fields that the tables have just filled, and the zetAfhankelijk methods come last,
// when the controls have their values.
void TDlgInstellingen::instellingenNaarScherm()
{
    // Marks the filling as busy, so that code reacting to a changed control can tell it from a
    // change by the user. The former value comes back when the method ends, also when an exception
    // leaves it.
    const QScopedValueRollback bezig(bezigMetBijwerken, true);
    zetCursors();
    for (const Vakje& paar : vakjes()) {
        // A radio button that is on only goes off by itself while it stands alone.
        paar.vak->setAutoExclusive(qobject_cast<QRadioButton*>(paar.vak) && *paar.waarde);
        // A radio button whose preference is false has just been made non-exclusive, so it can go
        // off even if it was the one that was on. One whose preference is true is still exclusive
        // here, and switches off its neighbours when it goes on.
        paar.vak->setChecked(*paar.waarde);
        // Radio buttons exclude one another again from here on. For a check box the cast gives
        // null, so it stays non-exclusive.
        paar.vak->setAutoExclusive(qobject_cast<QRadioButton*>(paar.vak));
    }
    for (const Keuze& paar : keuzes())
        paar.lijst->setCurrentIndex(*paar.waarde);
    for (const Tekstveld& paar : tekstvelden())
        vulVeld(paar.veld, *paar.waarde);
    // Numbers go through vulVeld as well, because a cut number would be a different one: in a
    // field with a limit of 2, a stored 1000 would be shown, and later saved, as 10.
    for (const Getalveld& paar : getalvelden())
        vulVeld(paar.veld, QString::number(*paar.waarde));
    // setText also clears the modified mark of the field. schermNaarInstellingen relies on that
    // mark to see whether the user typed a date.
    for (const Datumveld& paar : datumvelden())
        paar.veld->setText(ClsDatum(std::uint32_t(int(*paar.waarde))).datumNaarTekst());
    // Shows the folder that is really used, so the usual folder appears when the preference is
    // empty.
    for (const Map& paar : mappen())
        paar.veld->setText(paar.inGebruik());
    for (const Sjabloon& paar : sjablonen())
        paar.veld->setText(*paar.waarde);
    for (const Kleurknop& paar : kleurknoppen())
        toonKleur(paar.knop, *paar.waarde);
    // Must follow the loop over getalvelden, which would otherwise put the 0 back in the photo
    // fields.
    vulOverige();
    zetAfhankelijkTekst();
    zetAfhankelijkGedcom();
    zetAfhankelijkOnline();
    zetAfhankelijkTest();
    zetAfhankelijkOverig();
}

// The size of the letters in reports, in points.
static int leesbareLetter(int gekozen)
{
    // Used both when the size is shown and when it is saved, so the dialog and the preference keep
    // to the same bounds.
    constexpr int gewoon = 12, kleinste = 5, grootste = 72;
    // Zero or less counts as no choice and gives 12; other sizes are pulled to the nearest bound,
    // so 3 becomes 5 and 100 becomes 72.
    return gekozen <= 0 ? gewoon : std::clamp(gekozen, kleinste, grootste);
}

// Handles the controls that do not fit a table, because their value needs a step of its own or
// comes from elsewhere. bewaarOverige is the way back, so a control added here needs its line
// there too.
void TDlgInstellingen::vulOverige()
{
    ui->UpDownLettergrootte->setValue(PreferencesMain.FontSize);
    ui->TBMinimalmatchconfidence->setValue(PreferencesOnlineServicesMyHeritage.MinimalConfidence);
    ui->ChkBestandOCR->setChecked(bestandOCR);
    for (QLineEdit* maat : {ui->EdtFotoBreedte, ui->EdtFotoHoogte})
        if (maat->text() == u"0")
            maat->setText(u"10"_s);

    // A typeface that this computer lacks stays the choice until the user makes another.
    const QString lettertype = PreferencesReport.Font;
    // Without a stored typeface the list keeps the item it already has.
    if (!lettertype.isEmpty()) {
        if (ui->CmbFont->findText(lettertype, Qt::MatchExactly | Qt::MatchCaseSensitive) < 0)
            ui->CmbFont->addItem(lettertype);
        // Looks the name up again because it may have been added just now. Both searches use the
        // same flags; a looser one could settle on a name that differs only in case.
        ui->CmbFont->setCurrentIndex(ui->CmbFont->findText(lettertype, Qt::MatchExactly | Qt::MatchCaseSensitive));
    }
    // Set as text and not as an index, so that a size missing from the list, such as 13, is shown
    // as well.
    ui->CmbFontSize->setEditText(QString::number(leesbareLetter(PreferencesReport.FontSize)));
}

// Saves the whole dialog to the preferences. The two checks go first, so that a wrong number or a
// folder that cannot be made stops the saving while the preferences still have their old values.
void TDlgInstellingen::schermNaarInstellingen()
{
    controleerInvoer();
    // Follows the check of the numbers, so no folder is made for input that is refused there. It
    // also puts the tidied paths in the fields, which the loop over mappen below then stores.
    maakMappen();
    for (const Vakje& paar : vakjes())
        *paar.waarde = paar.vak->isChecked();
    // An index of -1 means that no item is selected, as happens when the stored number does not
    // fit the list. The preference then keeps its value.
    for (const Keuze& paar : keuzes())
        if (paar.lijst->currentIndex() >= 0)
            *paar.waarde = paar.lijst->currentIndex();
    for (const Tekstveld& paar : tekstvelden())
        *paar.waarde = paar.veld->text();
    for (const Map& paar : mappen())
        *paar.waarde = paar.veld->text();
    // The corrected number goes to the preference while the field keeps what was typed: 150
    // generations are stored as 99.
    for (const Getalveld& paar : getalvelden())
        *paar.waarde = paar.pasAan(NsTekst::strToInt(paar.veld->text()));
    // Not every date can be read back from its own text.
    for (const Datumveld& paar : datumvelden())
        if (paar.veld->isModified())
            *paar.waarde = int(leesGetypteDatum(paar.veld->text()));
    for (const Sjabloon& paar : sjablonen()) {
        // An emptied template means back to the default. The field gets it first, so that the
        // screen and the preference agree.
        if (paar.veld->text().isEmpty())
            paar.veld->setText(paar.waarde->standaardwaarde());
        *paar.waarde = paar.veld->text();
    }
    for (const Kleurknop& paar : kleurknoppen())
        *paar.waarde = werkkleuren.value(paar.knop);
    bewaarOverige();
}

void TDlgInstellingen::bewaarOverige()
{
    PreferencesMain.FontSize = ui->UpDownLettergrootte->value();
    PreferencesOnlineServicesMyHeritage.MinimalConfidence = ui->TBMinimalmatchconfidence->value();
    PreferencesReport.Font = ui->CmbFont->currentText();
    // Text that is not a number counts as 10. What is left then goes through the bounds: 3 is
    // stored as 5, and 0 as 12.
    PreferencesReport.FontSize = leesbareLetter(NsTekst::strToIntDef(ui->CmbFontSize->currentText(), 10));
    bestandOCR = ui->ChkBestandOCR->isChecked();
}

// Reads the number fields without keeping the results. It is there only for the exception that
// strToInt raises on a text that is no number, before schermNaarInstellingen has written anything.
void TDlgInstellingen::controleerInvoer()
{
    for (const Getalveld& paar : getalvelden())
        NsTekst::strToInt(paar.veld->text());
}

// Tidies the typed folders and makes sure they exist, or throws with the folder in the message.
// Although const, it changes the text of the fields, and for an empty field it also changes the
// preference for a moment.
void TDlgInstellingen::maakMappen() const
{
    for (const Map& paar : mappen()) {
        QString map = NsBestand::getyptPad(paar.veld->text());
        paar.veld->setText(map);
        // An empty field stays empty on the screen; only the local path becomes the usual folder,
        // so that this one is made as well.
        if (map.isEmpty()) {
            // The usual folder is the one without a choice.
            const QString gekozen = *paar.waarde;
            *paar.waarde = QString();
            // inGebruik() looks at the preference, so it gives the usual folder only while that is
            // empty. The earlier choice is put back directly afterwards, because storing is left
            // to schermNaarInstellingen.
            map = paar.inGebruik();
            *paar.waarde = gekozen;
        } else if (NsBestand::metScheider(map) == paar.inGebruik() &&
                   !Bestandssysteem::ligtIn(map, NsKwistelFolder::geefGebruikersFolder())) {
            // This holds only outside the user's own folder. An unchanged folder inside it goes on
            // to the steps below and is made again if it has disappeared.
            continue; // chosen earlier: it may lie on a disk that is away
        }
        // A path such as "rapporten" is refused here, before anything is made on the disk for it.
        if (!map.startsWith(u'/')) // it would lie wherever the program was started
            throw Exception(ClsVertaler::vertaal(u"Dit is geen volledige map op deze computer: "_s) + map);
        if (!Bestandssysteem::maakMappen(map))
            throw Exception(metReden(ClsVertaler::vertaal(u"Kan de volgende map niet maken: "_s) + map));
    }
}
