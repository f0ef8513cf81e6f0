/*
 * Builds the object behind an open tree and moves its record files as one set. One Inhoud owns the
 * files and lists; ClsDatabase hands them out by reference and, by kind, through the map
 * `bestanden`. The constructor only derives paths, so zetBestandsnamen has to give the files
 * theirs before the tree can be read. Changing the mode, saving and measuring then walk the same
 * map. The destructor closes the tree while its contents still exist.
 */
#include "database/clsDatabaseStand.h"
#include "database/clsWerkmap.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/clsThread.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/voortgang.h"
#include "storage/nsDeelbestanden.h"

ClsDatabase* Database = nullptr;

void sluitOpenStamboom()
{
    // The workers go first, since they read the tree that the next line deletes.
    ClsThread::stopAlle(ClsThread::Bereik::stamboom);
    // The global is null before the destructor starts, so whatever runs during the closing already
    // finds no open tree.
    delete std::exchange(Database, nullptr);
}

namespace
{
// This adapter and the ones below turn a kind into its display name, so that a member of Inhoud
// states its kind and mode once. The name is made during construction, in the language of that
// moment.
template <class T> struct Data : ClsBestandMetDatarecords<T> {
    Data(eKwistelbestand soort, int modus) : ClsBestandMetDatarecords<T>(ClsDatabase::weergavenaam(soort), soort, modus)
    {
    }
};
template <class T> struct Join : ClsBestandMetJoinrecords<T> {
    Join(eKwistelbestand soort, int modus) : ClsBestandMetJoinrecords<T>(ClsDatabase::weergavenaam(soort), soort, modus)
    {
    }
};
// Takes two comparers, because records that share a key can still have an order among themselves.
// Pass them in the sequence key, then order: both have the same type, so the compiler accepts them
// swapped.
template <class T> struct Index : ClsBestandMetIndexrecords<T> {
    using Vergelijker = typename ClsBestandMetIndexrecords<T>::Vergelijker;
    Index(eKwistelbestand soort, Vergelijker sleutel, Vergelijker volgorde, int modus)
        : ClsBestandMetIndexrecords<T>(ClsDatabase::weergavenaam(soort), soort, sleutel, volgorde, modus)
    {
    }
    // For indexes where one comparer does both jobs.
    Index(eKwistelbestand soort, Vergelijker sleutel, int modus) : Index(soort, sleutel, sleutel, modus) {}
};
struct Tekst : ClsTekstlijst {
    Tekst(eKwistelbestand soort, int modus) : ClsTekstlijst(ClsDatabase::weergavenaam(soort), soort, false, modus) {}
};
} // namespace

// Defined here so that the header gets by with forward declarations of the record classes. The
// lists receive a tree that is still being constructed: its references and its map are not bound
// yet, so a list's constructor may keep the tree but must not use it.
struct ClsDatabase::Inhoud {
    Inhoud(const ClsDatabase& boom, int modus)
        : modus(modus), personenlijst(boom), feitenlijst(boom), materiaallijst(boom)
    {
    }

    // Declared first because the initialisers below read it, and members are initialised in the
    // order of declaration. It keeps the mode of the start: zetBestandsmodus changes
    // ClsDatabase::modus and the files, not this one.
    const int modus;
    ClsDatabaseHeader header;

    Data<ClsPersoonRecord> personen{kbPersoon, modus};
    Data<ClsGeboorteRecord> geboorten{kbGeboorte, modus};
    Data<ClsOverlijdenRecord> overlijdens{kbOverlijden, modus};
    Data<ClsRelatieRecord> relaties{kbRelatie, modus};
    Data<ClsFeitRecord> feiten{kbFeit, modus};
    Data<ClsMateriaalRecord> materiaal{kbMateriaal, modus};
    Data<ClsGroepRecord> groepen{kbGroep, modus};
    Data<ClsConditie> condities{kbConditie, modus};
    Data<ClsMyHeritageMatchRecord> matches{kbMyHeritageMatch, modus};
    Data<ClsMyHeritageValueAddRecord> valueAdds{kbMyHeritageValueAdd, modus};

    // The key looks at the first person only and the order at all five fields. The links of one
    // person thus count as equal for the key, yet have a fixed sequence among themselves.
    Index<ClsKoppelingRecord> koppelingen{kbKoppelingenIndex, vergelijkKoppelingSleutel, vergelijkKoppelingrecords,
                                          modus};
    Index<ClsGeboorteIndexRecord> geboorteIndex{kbGeboorteIndex, vergelijkGeboorteSleutel, modus};
    Index<ClsOverlijdenIndexRecord> overlijdenIndex{kbOverlijdenIndex, vergelijkOverlijdenSleutel, modus};
    Index<ClsRelatieIndexRecord> relatieIndex{kbRelatieIndex, vergelijkRelatieSleutel, modus};
    Index<ClsGroepIndexRecord> groepIndex{kbGroepIndex, vergelijkGroepSleutel, modus};
    // Here too key and order differ: the conditions of a group share its key, and the second
    // comparer keeps them as they were entered.
    Index<ClsConditieIndexRecord> conditieIndex{kbConditieIndex, vergelijkConditieSleutel, vergelijkCondities, modus};
    Index<ClsMyHeritageMatchIndexRecord> matchIndex{kbMyHeritageMatchIndex, vergelijkMatchSleutel, modus};
    Index<ClsMyHeritageValueAddIndexRecord> valueAddIndex{kbMyHeritageValueAddIndex, vergelijkValueAddSleutel, modus};

    Join<ClsFeitJoinRecord> feitkoppelingen{kbFeitKoppelingen, modus};
    Join<ClsGroepJoinRecord> groepkoppelingen{kbGroepKoppelingen, modus};
    Join<ClsMateriaalJoinRecord> materiaalkoppelingen{kbMateriaalKoppelingen, modus};

    Tekst aantekeningen{kbAantekening, modus};
    Tekst achternamen{kbAchternaam, modus};
    Tekst beroepen{kbBeroep, modus};
    Tekst bronnen{kbBron, modus};
    Tekst categorieen{kbCategorie, modus};
    Tekst codes{kbCode, modus};
    Tekst functies{kbFunctie, modus};
    // Tells the kind of the groups' data file as its own: the text maintenance knows the names of groups by it.
    ClsTekstlijst groepsnamen{ClsDatabase::weergavenaam(kbGroepTekst), kbGroep, false, modus};
    Tekst heerlijkheden{kbHeerlijkheid, modus};
    Tekst landen{kbLand, modus};
    Tekst materiaalteksten{kbMateriaalTekst, modus};
    Tekst matchUrls{kbMyHeritageMatchUrlPrefix, modus};
    Tekst notities{kbNotitie, modus};
    Tekst onderscheidingen{kbOnderscheiding, modus};
    Tekst oorzakenOverlijden{kbOorzaakOverlijden, modus};
    Tekst opleidingen{kbOpleiding, modus};
    Tekst plaatsen{kbPlaats, modus};
    Tekst predikaten{kbPredikaat, modus};
    Tekst redenenScheiding{kbRedenScheiding, modus};
    Tekst religies{kbReligie, modus};
    Tekst straten{kbStraat, modus};
    Tekst titels{kbTitel, modus};
    Tekst tussenvoegsels{kbTussenvoegsel, modus};
    Tekst uitzoekteksten{kbUitzoeken, modus};
    Tekst vermeldingen{kbVermeld, modus};
    Tekst voornamen{kbVoornaam, modus};
    // The one file that is built without a name, kind or mode. perSoort still finds its place in
    // the map, by the kind that the object itself tells.
    ClsBestandMetAantekeningNoderecords aantekeningNodes;

    // The lists come after the files, so they are built later and destroyed earlier than the
    // records they are filled from.
    ClsPersonenLijst personenlijst;
    ClsRecordlijst<ClsFeitRecord, ClsFeitVergelijkRecord> feitenlijst;
    ClsRecordlijst<ClsMateriaalRecord, ClsMateriaalVergelijkRecords> materiaallijst;
    ClsDataHistorieLijst historie;

    // The map holds bare pointers into this object and is valid for as long as it lives. A new
    // file member must be added here as well: otherwise it gets no path from zetBestandsnamen and
    // is passed over when the tree is saved, measured or switched to another mode. The loop enters
    // 47 files and the line after it the 48th.
    std::map<eKwistelbestand, ClsBestandbasis*> perSoort()
    {
        std::map<eKwistelbestand, ClsBestandbasis*> uit;
        for (ClsBestandbasis* bestand : std::initializer_list<ClsBestandbasis*>{&personen,
                                                                                &geboorten,
                                                                                &overlijdens,
                                                                                &relaties,
                                                                                &feiten,
                                                                                &materiaal,
                                                                                &groepen,
                                                                                &condities,
                                                                                &matches,
                                                                                &valueAdds,
                                                                                &koppelingen,
                                                                                &geboorteIndex,
                                                                                &overlijdenIndex,
                                                                                &relatieIndex,
                                                                                &groepIndex,
                                                                                &conditieIndex,
                                                                                &matchIndex,
                                                                                &valueAddIndex,
                                                                                &feitkoppelingen,
                                                                                &groepkoppelingen,
                                                                                &materiaalkoppelingen,
                                                                                &aantekeningen,
                                                                                &achternamen,
                                                                                &beroepen,
                                                                                &bronnen,
                                                                                &categorieen,
                                                                                &codes,
                                                                                &functies,
                                                                                &heerlijkheden,
                                                                                &landen,
                                                                                &materiaalteksten,
                                                                                &matchUrls,
                                                                                &notities,
                                                                                &onderscheidingen,
                                                                                &oorzakenOverlijden,
                                                                                &opleidingen,
                                                                                &plaatsen,
                                                                                &predikaten,
                                                                                &redenenScheiding,
                                                                                &religies,
                                                                                &straten,
                                                                                &titels,
                                                                                &tussenvoegsels,
                                                                                &uitzoekteksten,
                                                                                &vermeldingen,
                                                                                &voornamen,
                                                                                &aantekeningNodes})
            uit[bestand->bestandsoort] = bestand;
        // Entered by hand, because this list tells kbGroep as its kind. In the loop it would
        // replace the entry of `groepen`: the map would end with 47 files, and the group records
        // would no longer be saved.
        uit[kbGroepTekst] = &groepsnamen;
        return uit;
    }
};

// Members are initialised in the order of the header, not of this list. `inhoud` is declared
// before the references, so it exists when they bind to its parts.
ClsDatabase::ClsDatabase(const QString& pad, IVoortgang* balk, int toegangsmodus)
    : inhoud(std::make_unique<Inhoud>(*this, toegangsmodus)), header(inhoud->header), bestanden(inhoud->perSoort()),
      personen(inhoud->personen), geboorten(inhoud->geboorten), overlijdens(inhoud->overlijdens),
      relaties(inhoud->relaties), feiten(inhoud->feiten), materiaal(inhoud->materiaal), groepen(inhoud->groepen),
      condities(inhoud->condities), matches(inhoud->matches), valueAdds(inhoud->valueAdds),
      koppelingen(inhoud->koppelingen), geboorteIndex(inhoud->geboorteIndex), overlijdenIndex(inhoud->overlijdenIndex),
      relatieIndex(inhoud->relatieIndex), groepIndex(inhoud->groepIndex), conditieIndex(inhoud->conditieIndex),
      matchIndex(inhoud->matchIndex), valueAddIndex(inhoud->valueAddIndex), feitkoppelingen(inhoud->feitkoppelingen),
      groepkoppelingen(inhoud->groepkoppelingen), materiaalkoppelingen(inhoud->materiaalkoppelingen),
      aantekeningen(inhoud->aantekeningen), achternamen(inhoud->achternamen), beroepen(inhoud->beroepen),
      bronnen(inhoud->bronnen), categorieen(inhoud->categorieen), codes(inhoud->codes), functies(inhoud->functies),
      groepsnamen(inhoud->groepsnamen), heerlijkheden(inhoud->heerlijkheden), landen(inhoud->landen),
      materiaalteksten(inhoud->materiaalteksten), matchUrls(inhoud->matchUrls), notities(inhoud->notities),
      onderscheidingen(inhoud->onderscheidingen), oorzakenOverlijden(inhoud->oorzakenOverlijden),
      opleidingen(inhoud->opleidingen), plaatsen(inhoud->plaatsen), predikaten(inhoud->predikaten),
      redenenScheiding(inhoud->redenenScheiding), religies(inhoud->religies), straten(inhoud->straten),
      titels(inhoud->titels), tussenvoegsels(inhoud->tussenvoegsels), uitzoekteksten(inhoud->uitzoekteksten),
      vermeldingen(inhoud->vermeldingen), voornamen(inhoud->voornamen), aantekeningNodes(inhoud->aantekeningNodes),
      personenlijst(inhoud->personenlijst), feitenlijst(inhoud->feitenlijst), materiaallijst(inhoud->materiaallijst),
      historie(inhoud->historie), modus(toegangsmodus), voortgangsbalk(balk)
{
    // Two ways to one file lead to one work folder, so that its lock sees them both.
    const QString bestand = Bestandssysteem::canoniek(pad);
    // The parts are cut from the canonical path. For "/bomen/Voorbeeld.abc" the folder is
    // "/bomen/", the extension ".abc" and the name "Voorbeeld"; `stamboompad` joins them again.
    stamboommap = NsBestand::mapUitPad(bestand);
    extensie = NsBestand::extensieUitPad(bestand);
    naam = NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(bestand));
    werkmap = NsBestand::werkmapVanStamboom(bestand);
    // `werkmap` has no closing slash, unlike `stamboommap`, hence the separator here and none in
    // the next line.
    basispad = werkmap + u'/' + naam;
    stamboompad = stamboommap + naam + extensie;
    // Made last, since it needs the finished path of the work folder.
    map = std::make_unique<ClsWerkmap>(werkmap);
}

ClsDatabase::~ClsDatabase()
{
    // Closing has to happen in the body: the files, the lists and the lock of the work folder are
    // members, and they are destroyed right after it.
    sluitStamboom();
}

// Static, because the members of Inhoud call it while the tree is still under construction. For an
// index only the word is translated and " index" is added as it is; the family `aantekeningen`
// keeps its word untranslated.
QString ClsDatabase::weergavenaam(eKwistelbestand soort)
{
    const Bestandsoort& bestand = bestandsoort(soort);
    const QString woord = QStringView(bestand.weergavenaam).toString();
    switch (bestand.familie) {
    case Bestandsfamilie::index:
        return ClsVertaler::vertaal(woord) + QStringLiteral(" index");
    case Bestandsfamilie::aantekeningen:
        return woord;
    default:
        return ClsVertaler::vertaal(woord);
    }
}

ClsTekstlijst& ClsDatabase::tekstlijst(eKwistelbestand soort) const
{
    // Two failures are possible: `at` raises std::out_of_range for a kind that is not in the map,
    // and a kind of another class ends at the throw below. The names of groups are found under
    // kbGroepTekst; kbGroep leads to the group records and raises.
    if (auto* lijst = dynamic_cast<ClsTekstlijst*>(bestanden.at(soort)))
        return *lijst;
    throw Exception(QStringLiteral("Geen tekstlijst: %1").arg(soort));
}

void ClsDatabase::zetBestandsnamen()
{
    for (const auto& [soort, bestand] : bestanden) {
        // The path follows from the key of the map, not from the kind that the file tells. For
        // `groepsnamen` these differ: by its own kind it would get the path of the group records,
        // and two objects would work on one file.
        bestand->initialiseer(NsBestand::deelbestand(basispad, soort));
        const Bestandsfamilie familie = bestandsoort(soort).familie;
        // Only these two families move the progress bar, so a maximum set for this loop has to
        // count the same files.
        if (familie == Bestandsfamilie::tekst || familie == Bestandsfamilie::aantekeningen)
            stapVoortgang(); // these are read whole
    }
}

void ClsDatabase::zetBestandsmodus(int nieuweModus, bool eerstBewaren)
{
    // Nothing is saved in this case, not even when `eerstBewaren` is set.
    if (nieuweModus == modus)
        return;
    // This must precede the change of `modus`: bewaarAlleBestanden looks at it to decide whether
    // the files need protection as a set. Going from memory to disk without `eerstBewaren` saves
    // nothing here, so the caller decides what becomes of the changes in memory.
    if (modus == ClsBestandbasis::inGeheugen && eerstBewaren)
        bewaarAlleBestanden();
    modus = nieuweModus;
    for (const auto& [soort, bestand] : bestanden)
        bestand->zetModus(nieuweModus);
}

void ClsDatabase::bewaarAlleBestanden()
{
    // The files belong together: a crash in the middle of this must not leave some of them new and others old. A long
    // job that can be taken back sees to that itself.
    const bool inEenKeer = modus == ClsBestandbasis::inGeheugen && geopend && !stand;
    // A state that the work folder already keeps is left as it is, and a new one is made only when
    // there is none. If that fails, the save goes on without the protection and the log tells why.
    // While `stand` is set, a long job owns the kept state, and this method neither makes nor
    // drops one.
    if (inEenKeer && !map->heeftStand() && !map->onthoudStand()) // as good as it was before
        Logboek::schrijfLogregel(metReden(QStringLiteral("[FOUT] De tijdelijke map is niet veiliggesteld")));
    for (const auto& [soort, bestand] : bestanden)
        bestand->bewaar();
    // Only after the last file. An exception in the loop skips this line, so the earlier state
    // stays in the work folder as a way back.
    if (inEenKeer)
        map->vergeetStand();
}

std::uint32_t ClsDatabase::totaleGrootte() const
{
    // The .ini file is no record file and has no entry in the map, so its size is asked by path.
    // With 300 bytes there and two files of 1000 and 2000 bytes, the sum is 3300.
    std::uint32_t som = static_cast<std::uint32_t>(NsBestand::bestandsgrootte(basispad + QStringLiteral(".ini")));
    for (const auto& [soort, bestand] : bestanden)
        som += bestand->bestandsgrootte();
    return som;
}
