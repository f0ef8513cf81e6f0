/*
 * Tests that a family tree written as GEDCOM has the right lines, follows settings and privacy,
 * leaves existing files whole, and loses nothing when read back. Two paths carry the checks:
 * uitvoer exports the open tree and gives the text to compare, while heenEnTerug prints the tree
 * as sorted lines, exports it, imports the result and compares a second print. The vul helpers
 * fill a tree with many kinds of data for both paths. They share the global Database, which
 * importeer replaces, so a reference into the old tree must not be used after a round trip.
 */
#include "gedcom/gedcomExport.h"
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "gedcom/gedcomImport.h"
#include "hulp/echtebestanden.h"
#include "hulp/proefbestanden.h"
#include "hulp/testboom.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "services/nsTekstbestand.h"
#include "settings/nsInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "templates/clsSjabloonBestand.h"
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace
{
std::uint32_t datum(const char* text)
{
    return ClsDatum(0u).tekstNaarDatum(QString::fromUtf8(text), false).waarde();
}

// Everything that the open tree tells, without ids and stamps: a person is known by its place in `volgorde`.
class Afdruk
{
public:
    // Numbers the people first and prints them afterwards, because a line about one person may
    // name another who comes later. With the order 7, 3 person 7 becomes 1 and person 3 becomes 2.
    explicit Afdruk(const std::vector<std::uint32_t>& volgorde)
    {
        for (const std::uint32_t id : volgorde)
            nummers.emplace(id, nummers.size() + 1);
        for (const std::uint32_t id : volgorde) {
            wie = QString::number(nummers[id]);
            persoon(boom.geefPersoon(id));
        }
        // The set_difference calls in verschil need both lists sorted; the order in which the
        // database gave its records drops out here as well.
        regels.sort();
    }
    // The lines that only one of the two has.
    QString verschil(const Afdruk& ander) const
    {
        // Equal lines cancel one for one, so a line that occurs twice here and once there is still
        // reported once. An empty result means that the two trees tell the same.
        QStringList weg, erbij;
        std::set_difference(regels.begin(), regels.end(), ander.regels.begin(), ander.regels.end(),
                            std::back_inserter(weg));
        std::set_difference(ander.regels.begin(), ander.regels.end(), regels.begin(), regels.end(),
                            std::back_inserter(erbij));
        return weg.isEmpty() && erbij.isEmpty() ? QString() : "\n- " + weg.join("\n- ") + "\n+ " + erbij.join("\n+ ");
    }
    QStringList regels;

private:
    static QString t(const ClsTekstlijst& lijst, std::uint32_t id)
    {
        // The sort text is printed along with the text, so losing it shows as a difference even
        // when the text itself came back.
        const QString als = lijst.leesSorteerTekst(id);
        return lijst.leesTekst(id) + (als.isEmpty() ? QString() : " als " + als);
    }
    // Puts a bar after every part, the last one included: 1 and 2 give "1|2|". Empty parts
    // therefore keep their place, and a value that moves to the next field is seen.
    template <class... Delen> static QString samen(const Delen&... delen)
    {
        QString text;
        QTextStream uit(&text);
        ((uit << delen << '|'), ...);
        return text;
    }
    template <class... Delen> void regel(const Delen&... delen) { regels << samen(wie, delen...); }
    QString gebeurtenis(std::uint32_t dag, std::uint32_t plaats, std::uint32_t bron) const
    {
        return samen(dag, t(boom.plaatsen, plaats), t(boom.bronnen, bron));
    }
    void persoon(const ClsPersoon& p)
    {
        ClsGeboorteRecord g;
        ClsOverlijdenRecord o;
        boom.leesGeboorte(p, g);
        boom.leesOverlijden(p, o);
        regel("naam", t(boom.voornamen, p.voornaamGet()), t(boom.tussenvoegsels, p.geefTussenvoegselId()),
              t(boom.achternamen, p.achternaamGet()), t(boom.voornamen, p.roepnaamGet()), t(boom.codes, p.geefCodeId()),
              p.geslachtGet());
        // Dates and places of birth and baptism come from the person, but their sources and the
        // registration from the separate birth record, so one line joins both.
        regel("geboorte", gebeurtenis(p.geboortedatumGet(), p.geboorteplaatsGet(), g.bronGeboorte),
              gebeurtenis(p.doopdatumGet(), p.doopplaatsGet(), g.bronDoop),
              gebeurtenis(g.aangiftedatum, 0, g.bronAangifte), g.gewicht, g.lengte, g.tijd, p.geboortetijdGet(),
              p.levenloosGeborenGet());
        regel("overlijden", gebeurtenis(p.overlijdensdatumGet(), p.overlijdensplaatsGet(), o.bronOverlijden),
              gebeurtenis(p.begrafenisdatumGet(), p.begrafenisplaatsGet(), o.bronBegrafenis),
              gebeurtenis(o.aangiftedatum, 0, o.bronAangifte), t(boom.oorzakenOverlijden, o.oorzaak), o.tijd,
              p.overledenGet(), p.begrafenistypeGet());
        // Counts the four note fields, so that a note that comes back in another field gives a
        // different line.
        int soort = 0;
        for (const std::uint32_t id : {p.geefNotitieId1(), p.geefNotitieId2(), p.geefNotitieId3(), p.geefNotitieId4()})
            regel("notitie", ++soort, t(boom.notities, id));
        regel("vlaggen", p.vetGet(), p.cursiefGet(), p.onderstreeptGet(), p.gebruikKleurGet(), p.kleurGet(),
              p.kinderloosGet(), p.geenPartnerGet(), p.partnersGesorteerdGet(), p.kinderenGesorteerdGet(),
              p.nietControlerenGet(), p.toestemmingTotPublicatieGet(), p.uitsluitenVanPublicatieGet(),
              int(p.idGet()) == NsEigenschappen::waarden.Reference);
        regel("uitzoeken", p.uitzoekenGeboorteGet(), p.uitzoekenRelatieGet(), p.uitzoekenKinderenGet(),
              p.uitzoekenOverlijdenGet(), p.uitzoekenVariabele1Get(), p.uitzoekenVariabele2Get(),
              p.uitzoekenVariabele3Get(), t(boom.uitzoekteksten, p.geefUitzoekenId1()),
              t(boom.uitzoekteksten, p.geefUitzoekenId2()), t(boom.uitzoekteksten, p.geefUitzoekenId3()));
        feitenEnMateriaal(p.idGet());
        koppelingen(p);
    }
    void feitenEnMateriaal(std::uint32_t id)
    {
        // The kind of a fact is used as the index, so the order must follow the fs constants and
        // stay equal to that of the array in vulFeiten.
        const ClsTekstlijst* lijsten[] = {&boom.straten,          &boom.beroepen,    &boom.religies,
                                          &boom.categorieen,      &boom.functies,    &boom.heerlijkheden,
                                          &boom.onderscheidingen, &boom.opleidingen, &boom.predikaten,
                                          &boom.titels,           &boom.vermeldingen};
        std::vector<ClsFeitRecord> feiten;
        boom.leesFeiten(id, itemPersoon, feiten, -1, false);
        for (const ClsFeitRecord& f : feiten)
            regel("feit", f.soort, t(*lijsten[f.soort], f.waarde), t(boom.beroepen, f.beroep),
                  t(boom.religies, f.religie), gebeurtenis(f.begindatum, f.plaats, f.bron), f.einddatum,
                  f.postcodeGet(), t(boom.landen, f.land), t(boom.notities, f.notitie));
        std::vector<ClsMateriaalHoofdvenster> media;
        boom.leesMateriaal(id, itemPersoon, media);
        // For event 164 GebeurtenisId is the id of a fact, which may change on import. The kind of
        // that fact is printed in its place; for other events a 0.
        for (const ClsMateriaalHoofdvenster& m : media)
            regel("materiaal", t(boom.materiaalteksten, m.pad), t(boom.materiaalteksten, m.omschrijving), m.type,
                  int(m.publiceren), m.Volgorde, m.MateriaalGebeurtenis,
                  m.MateriaalGebeurtenis == 164 ? boom.feitenlijst.geefKopie(m.GebeurtenisId).soort : 0);
    }
    // Fills r and names the couple by its two numbers, the lowest first. Which of the two is
    // persoon1 then makes no difference: 2 with 1 and 1 with 2 both give "1|2|".
    QString paar(std::uint32_t relatieId, ClsRelatieRecord& r)
    {
        boom.leesRelatie(relatieId, 0, 0, r, false);
        return samen(std::min(nummers[r.persoon1], nummers[r.persoon2]),
                     std::max(nummers[r.persoon1], nummers[r.persoon2]));
    }
    void koppelingen(const ClsPersoon& p)
    {
        for (const ClsKoppelingRecord& k : boom.koppelingenVan(p.idGet())) {
            ClsRelatieRecord r;
            const QString gezin = paar(k.relatieId, r);
            if (k.type == ktGetuigeHuwelijk || k.type == ktGetuigePartnerschap)
                continue; // either partner may hold it
            // On the side of the witness id2 may be either partner, so it is printed as 0. The
            // couple in gezin still tells which wedding or partnership it was.
            const bool vanPaar = k.type == ktHuwelijkGetuigd || k.type == ktPartnerschapGetuigd;
            regel("koppeling", k.type, vanPaar ? 0 : nummers[k.id2], k.subsoort, k.betrouwbaarheid, gezin);
            if (k.type == ktPartner)
                regel("relatie", gezin, r.typeGet(),
                      gebeurtenis(r.ondertrouwDatum, r.ondertrouwPlaats, r.ondertrouwBron),
                      gebeurtenis(r.burgerlijkDatum, r.burgerlijkPlaats, r.burgerlijkBron),
                      gebeurtenis(r.kerkelijkDatum, r.kerkelijkPlaats, r.kerkelijkBron),
                      gebeurtenis(r.scheidingDatum, r.scheidingPlaats, r.scheidingBron), r.scheidingstypeGet(),
                      t(boom.redenenScheiding, r.scheidingReden), t(boom.notities, r.notitie));
        }
        // An order is compared only when the person has the flag that says it was sorted by hand.
        // Without the flag rij stays empty and no line is made, so a different order then counts
        // as equal.
        for (const int type : {ktPartner, ktKind}) {
            ClsPersoonKoppelingen rij;
            if (type == ktPartner ? p.partnersGesorteerdGet() : p.kinderenGesorteerdGet())
                boom.zoekGekoppeldePersonen(p.idGet(), type, true, rij);
            for (int i = 0; i < rij.aantal(); ++i)
                regel("volgorde", type, i, nummers[rij[i].persoon.idGet()]);
        }
    }

    // Bound to the tree that is open at construction. In heenEnTerug that tree is deleted while
    // the first print lives on, so verschil may read only regels, which holds copies.
    const ClsDatabase& boom = *Database;
    // Looking up an id that isn't in the given order adds it with number 0, so a missing person or
    // an empty link prints as 0.
    std::map<std::uint32_t, std::size_t> nummers;
    // Set by the constructor before each call of persoon; regel puts it in front of every line.
    QString wie;
};

class Gedcomexport : public ::testing::Test
{
protected:
    // Frees the tree that importeer may have left open. The pointer is null before the deletion
    // starts, and deleting null does nothing.
    ~Gedcomexport() override { delete std::exchange(Database, nullptr); }

    // Gives no answer in advance, so an existing file brings up the question that a test must have
    // scripted; the calls with Antwoord::ja skip it.
    GedcomExport::Uitkomst exporteer(const QString& naam) { return GedcomExport(*Database).exporteer(naam); }
    // The file with "|" for its line ends. Nothing in it may point at a record that isn't there.
    QString uitvoer()
    {
        EXPECT_EQ(GedcomExport(*Database).exporteer(pad, Antwoord::ja), GedcomExport::geschreven);
        eTekstcodering codering{};
        const QString text = NsBestand::LeesTekstBestandInBuffer(pad, codering).replace("\r\n", "|");
        // Finds a pointer that ends its line after a tag, such as "1 FAMS @F100@|", and demands a
        // line that starts with "0 @F100@". The record's own first line doesn't match, since a
        // digit stands before its id.
        for (const auto& treffer : QRegularExpression(uR"([A-Z] (@\w+@)\|)"_s).globalMatch(text))
            EXPECT_TRUE(text.contains("|0 " + treffer.captured(1))) << treffer.captured(1).toStdString();
        return text;
    }
    // What stands between two texts of the file.
    QString tussen(const QString& begin, const QString& einde)
    {
        // Both texts are taken literally and at their first occurrence. When einde doesn't occur
        // the rest of the file is given, and when begin is missing the result is empty. Each call
        // exports anew, so changes in settings count at once.
        return uitvoer().section(begin, 1).section(einde, 0, 0);
    }
    void importeer(const QString& gedcom)
    {
        // The old tree goes before the new one is made, so pointers and references into it end
        // here.
        delete std::exchange(Database, nullptr);
        GedcomImport invoer;
        fouten.clear();
        // Keeps only the messages marked as errors, each on its own line. The text is cleared at
        // every import, so it tells about the last one.
        invoer.gedcom.opLog = [this](const QString& text, bool fout) { fouten += fout ? text + u'\n' : QString(); };
        ASSERT_TRUE(invoer.lees(gedcom));
        // Each import in a test gets a file of its own, terug1.kwsb, then terug2.kwsb, and so on.
        ASSERT_TRUE(invoer.naarNieuweStamboom(testmap() + u"terug%1.kwsb"_s.arg(++aantalBomen)));
    }
    // Exports the open tree with everything in it, imports that as the open tree, and tells the difference.
    QString heenEnTerug()
    {
        // By default a text between [* and *] and material that isn't public stay out of the file,
        // which would show here as a loss.
        PreferencesGedcom.ExportSecretText = true;
        PreferencesGedcom.ImagePublic = false;
        std::vector<std::uint32_t> ids;
        Database->personenlijst.leesVolgorde(ids);
        // Must be made before importeer deletes this tree.
        const Afdruk voor(ids);
        EXPECT_EQ(GedcomExport(*Database).exporteer(pad, Antwoord::ja), GedcomExport::geschreven);
        importeer(pad);
        EXPECT_EQ(fouten, "");
        // The import numbers people from 1 in the order of the file, which is the order read
        // above. The ids 4 and 9 come back as 1 and 2, so both prints give a person the same
        // number.
        std::iota(ids.begin(), ids.end(), 1);
        EXPECT_EQ(Database->personenlijst.aantalPersonen(), int(ids.size()));
        return voor.verschil(Afdruk(ids));
    }

    static std::uint32_t tekst(ClsTekstlijst& lijst, const QString& text) { return lijst.voegTekstToe(text, true); }
    // With a text that it is sorted as.
    static std::uint32_t metAls(ClsTekstlijst& lijst, const QString& text)
    {
        // The sort text is an entry of the same list: "Ede" gets the id of "Als Ede" as its sort
        // id.
        const std::uint32_t id = tekst(lijst, text);
        lijst.zetSorteerId(id, tekst(lijst, "Als " + text), true);
        return id;
    }
    // The database wants the old and the new state together, so doe changes a copy and the
    // original goes along untouched.
    static void wijzig(std::uint32_t id, const std::function<void(ClsPersoon&)>& doe)
    {
        const ClsPersoon oud = Database->geefPersoon(id);
        ClsPersoon nieuw = oud;
        doe(nieuw);
        ASSERT_TRUE(Database->schrijfPersoon(oud, nieuw, false));
    }
    // Without an item the event belongs to the person, and the person's id is filled in. For a
    // fact or a couple the caller gives the id of the fact or the relation.
    static void koppelMateriaal(std::uint32_t id, const QString& bestand, std::uint32_t gebeurtenis = 81,
                                std::uint32_t item = 0, bool publiek = true)
    {
        ClsMateriaalRecord record(tekst(Database->materiaalteksten, bestand));
        record.pad = record.id;
        record.type = bestand.endsWith(u".jpg") ? mtFoto : mtGeluid;
        ClsMateriaalJoinRecord koppeling;
        koppeling.omschrijving = metAls(Database->materiaalteksten, "Over " + bestand);
        koppeling.publiceren = publiek;
        koppeling.Volgorde = record.id;
        koppeling.MateriaalGebeurtenis = gebeurtenis;
        koppeling.GebeurtenisId = item ? item : id;
        ASSERT_TRUE(Database->voegMateriaalToe(id, itemPersoon, record, koppeling, false));
    }
    // Takes the relation by value and fills in the partners, so volleRelatie can leave them out.
    // The link and the relation share relatieId, which must therefore be set by the caller.
    static void trouw(std::uint32_t a, std::uint32_t b, ClsRelatieRecord relatie, std::uint32_t volgorde = 0)
    {
        relatie.persoon1 = a;
        relatie.persoon2 = b;
        ASSERT_TRUE(Database->voegKoppelingToe({a, b, ktPartner, relatie.relatieId, 0, bhWaarschijnlijk, volgorde}));
        ASSERT_TRUE(Database->voegRelatieToe(relatie, false));
    }
    static void vulLeven(std::uint32_t id, const QString& merk);
    static void vulFeiten(std::uint32_t id, const QString& merk);
    static ClsRelatieRecord volleRelatie(std::uint32_t id, const QString& merk);
    static void vulStamboom(Testboom& boom);

    // The tests run with the privacy filter off; PrivacyfilterLaatNietsDoor lays a guard of its
    // own over this one.
    const Privacystatus::Wacht zonderFilter{pfsNietToepassen};
    const QString pad = testmap() + u"uit.ged"_s;
    QString fouten;
    int aantalBomen = 0;
};

// Every text has `merk` in it.
void Gedcomexport::vulLeven(std::uint32_t id, const QString& merk)
{
    ClsDatabase& b = *Database;
    // A time has its hour from bit 22 and its minutes from bit 16, so 12:30 is 50331648 + 1966080
    // = 52297728.
    constexpr std::uint32_t halfEen = 12 << 22 | 30 << 16;
    wijzig(id, [&](ClsPersoon& p) {
        p.voornaamSet(metAls(b.voornamen, "Jan " + merk));
        // GEDCOM writes an at sign in a text twice; the one in front here and the one in the code
        // below test that it comes back single.
        p.roepnaamSet(metAls(b.voornamen, "@Roep" + merk));
        p.tussenvoegselSet(metAls(b.tussenvoegsels, "zu"));
        p.achternaamSet(metAls(b.achternamen, "Berg" + merk));
        p.codeSet(metAls(b.codes, "A@" + merk));
        p.geboortetijdSet(halfEen);
        p.geboorteplaatsSet(metAls(b.plaatsen, "Ede" + merk));
        p.doopplaatsSet(metAls(b.plaatsen, "Epe" + merk));
        // One note with a secret part, an empty line, leading spaces and a stretch of 90 times 9 =
        // 810 characters, which has to be split over several GEDCOM lines.
        p.notitieSet(tekst(b.notities, "Regel [*geheim*]\r\n\r\n  " + u"lang @ é "_s.repeated(90) + merk));
        p.geboortenotitieSet(tekst(b.notities, "Geboren " + merk));
        p.toestemmingsnotitieSet(tekst(b.notities, "Gevraagd " + merk));
    });
    ClsGeboorteRecord g(id);
    g.tijd = halfEen;
    g.gewicht = 3500;
    g.lengte = 51;
    g.aangiftedatum = b.geefPersoon(id).geboortedatumGet();
    g.bronAangifte = tekst(b.bronnen, "Aangifte\r\n" + merk);
    g.bronGeboorte = tekst(b.bronnen, "Akte " + merk);
    g.bronDoop = tekst(b.bronnen, "Doopboek " + merk);
    b.schrijfGeboorte(g);
    // Only the picture of event 15 isn't public. InstellingenLatenWeg relies on that when it
    // expects Q15.jpg to be missing from the file.
    for (const std::uint32_t gebeurtenis : {81, 15, 589, 590})
        koppelMateriaal(id, u"map\\%1%2.jpg"_s.arg(merk).arg(gebeurtenis), gebeurtenis, 0, gebeurtenis != 15);
}

void Gedcomexport::vulFeiten(std::uint32_t id, const QString& merk)
{
    ClsDatabase& b = *Database;
    ClsTekstlijst* lijsten[] = {&b.straten,    &b.beroepen,      &b.religies,         &b.categorieen,
                                &b.functies,   &b.heerlijkheden, &b.onderscheidingen, &b.opleidingen,
                                &b.predikaten, &b.titels,        &b.vermeldingen};
    for (int soort = fsAdres; soort <= fsVermelding; ++soort) {
        ClsFeitRecord f;
        // The text goes into the field that belongs to the kind: an occupation and a religion have
        // their own, the others use waarde.
        f.soort = soort;
        (soort == fsBeroep    ? f.beroep
         : soort == fsReligie ? f.religie
                              : f.waarde) = metAls(*lijsten[soort], "Feit\r\n" + merk);
        // Spreads the forms of a period over the kinds: 1 gets both dates, 2 only a begin, 3 only
        // an end and 6 none.
        f.begindatum = soort % 3 ? datum("±1870") : 0;
        f.einddatum = soort % 2 ? datum("<3-5-1880") : 0;
        f.notitie = tekst(b.notities, "Bij feit " + merk);
        f.bron = tekst(b.bronnen, "Van feit " + merk);
        if (soort == fsAdres) {
            f.postcodeSet(u"1234 AB"_s);
            f.plaats = metAls(b.plaatsen, "Dorp" + merk);
            f.land = metAls(b.landen, "Land" + merk);
        }
        // The fact has to be added first, because its new id ties the sound file to it.
        koppelMateriaal(id, u"feit%1%2.wav"_s.arg(merk).arg(soort), 164, b.voegFeitToe(id, itemPersoon, f, false));
    }
}

ClsRelatieRecord Gedcomexport::volleRelatie(std::uint32_t id, const QString& merk)
{
    ClsDatabase& b = *Database;
    ClsRelatieRecord r(id);
    // Runs on through the three loops, so no value occurs twice. For "R" the dates are 1 to 4 June
    // 2001, the places R5 to R8 and the sources R9 to R12; two events that swap a value are
    // noticed.
    int dag = 0;
    for (std::uint32_t* veld : {&r.ondertrouwDatum, &r.burgerlijkDatum, &r.kerkelijkDatum, &r.scheidingDatum})
        *veld = ClsDatum(++dag, 6, 2001).waarde();
    for (std::uint32_t* veld : {&r.ondertrouwPlaats, &r.burgerlijkPlaats, &r.kerkelijkPlaats, &r.scheidingPlaats})
        *veld = metAls(b.plaatsen, merk + QString::number(++dag));
    for (std::uint32_t* veld : {&r.ondertrouwBron, &r.burgerlijkBron, &r.kerkelijkBron, &r.scheidingBron})
        *veld = tekst(b.bronnen, merk + QString::number(++dag));
    r.scheidingstypeSet(2);
    r.scheidingReden = metAls(b.redenenScheiding, "Reden " + merk);
    r.notitie = tekst(b.notities, "Paar " + merk);
    return r;
}

void Gedcomexport::vulStamboom(Testboom& boom)
{
    using P = ClsPersoonRecord;
    const std::uint32_t jan = boom.persoon("Jan", "Berg", gsMan, 1850), els = boom.persoon("Els", "Aa", gsVrouw);
    vulLeven(jan, "Q");
    vulFeiten(jan, "Q");
    wijzig(jan, [&](ClsPersoon& p) {
        // Sets the flags all at once, also those that contradict the rest of the tree, such as
        // childless for a man with children; the file must carry them as they are. The setters in
        // this list must have one and the same signature.
        for (const auto zet : {&P::vetSet,
                               &P::cursiefSet,
                               &P::onderstreeptSet,
                               &P::uitzoekenGeboorteSet,
                               &P::uitzoekenRelatieSet,
                               &P::uitzoekenKinderenSet,
                               &P::uitzoekenOverlijdenSet,
                               &P::uitzoekenVariabele1Set,
                               &P::uitzoekenVariabele2Set,
                               &P::uitzoekenVariabele3Set,
                               &P::overledenSet,
                               &P::uitsluitenVanPublicatieSet,
                               &P::levenloosGeborenSet,
                               &P::kinderloosSet,
                               &P::geenPartnerSet,
                               &P::partnersGesorteerdSet,
                               &P::kinderenGesorteerdSet,
                               &P::nietControlerenSet,
                               &P::toestemmingTotPublicatieSet,
                               &P::gebruikKleurSet})
            (p.*zet)(1);
        p.kleurSet(0xFF000008);
        p.uitzoekenVariabele1CategorieSet(tekst(boom->uitzoekteksten, "Een"));
        p.uitzoekenVariabele2CategorieSet(tekst(boom->uitzoekteksten, "Twee"));
        p.uitzoekenVariabele3CategorieSet(tekst(boom->uitzoekteksten, "Drie"));
        // A day without its month, a day and month without a year, and a date before Christ:
        // incomplete or unusual forms that have to survive the round trip too.
        p.doopdatumSet(datum("5-?-1850"));
        p.overlijdensdatumSet(datum("12-5-?"));
        p.begrafenisdatumSet(datum(">15-3-44 BC"));
        p.overlijdensplaatsSet(metAls(boom->plaatsen, "Urk"));
        p.begrafenisplaatsSet(metAls(boom->plaatsen, "Oss"));
        p.overlijdensnotitieSet(tekst(boom->notities, "Overleden"));
    });
    // Afdruk prints whether a person is this one, because the id itself may change on import.
    NsEigenschappen::waarden.Reference = int(jan);
    ClsOverlijdenRecord o(jan);
    // Eleven o'clock at night: only the hour bits are filled, the minutes are zero.
    o.tijd = 23 << 22;
    o.aangiftedatum = ClsDatum(5, ClsDatum::maandOnbekend, 1920).waarde();
    o.oorzaak = metAls(boom->oorzakenOverlijden, "Griep");
    o.bronOverlijden = tekst(boom->bronnen, "O1");
    o.bronBegrafenis = tekst(boom->bronnen, "O2");
    o.bronAangifte = tekst(boom->bronnen, "O3");
    boom->schrijfOverlijden(o);
    // Names such as "@73@@.jpg" look partly like a pointer and partly like an at sign that was
    // already doubled.
    for (const std::uint32_t gebeurtenis : {73, 591, 592})
        koppelMateriaal(jan, u"@%1@@.jpg"_s.arg(gebeurtenis), gebeurtenis);

    // The order numbers run against the order of adding: Els gets 9 and the partners below get 8
    // down to 4. An import that merely kept the order of adding would be noticed.
    trouw(jan, els, volleRelatie(100, "R"), 9);
    // The pictures of relation 100 are divided over the partners, one with Jan and three with Els,
    // so both holders of a couple's material are tried.
    for (const std::uint32_t gebeurtenis : {123, 130, 277, 278})
        koppelMateriaal(gebeurtenis == 123 ? jan : els, u"paar%1.jpg"_s.arg(gebeurtenis), gebeurtenis, 100);
    // Five more partners, each with another form, sex and kind of burial, and five kinds of children.
    for (unsigned n = 0; n < 5; ++n) {
        const std::uint32_t partner = boom.persoon(u"Partner%1"_s.arg(n), "Vos", n % 3);
        wijzig(partner, [&](ClsPersoon& p) {
            p.overledenSet(1);
            p.begrafenistypeSet(n);
            p.begrafenisdatumSet(n ? datum("1900") : 0);
            p.uitzoekenVariabele1Set(1);
            p.overlijdensnotitieSet(tekst(boom->notities, "Begraven"));
        });
        ClsRelatieRecord r(101 + n);
        r.typeSet(n + 1);
        // Partner 0 gets neither date, 1 gets both, 2 and 4 only the church date, and 3 only this
        // one. A relation without a single date has to come back as well.
        r.ondertrouwDatum = n % 2 ? datum("1-5-1750") : 0;
        r.kerkelijkDatum = n % 3 ? datum("17-5-1750") : 0;
        r.scheidingstypeSet(n % 2);
        trouw(jan, partner, r, 8 - n);
        const std::uint32_t kind = boom.persoon(u"Kind%1"_s.arg(n), "Berg");
        // Hangs the child on this partner alone, through a relation id from 200 up for which no
        // relation is added.
        boom->voegKoppelingToe({partner, kind, ktKind, 200 + n, int(n), n % 4});
    }
    for (const int soort : {ksAdoptief, ksStief}) {
        const std::uint32_t kind = boom.persoon(u"Aangenomen%1"_s.arg(soort), "Berg");
        // Each parent gets a relation id of their own. With ids 1 and 2 for Jan and Els a kind s
        // gives 301 + 2s and 302 + 2s, which don't collide with those of the next kind. The child
        // is thus not tied to relation 100, although its parents are that couple.
        for (const std::uint32_t ouder : {jan, els})
            boom->voegKoppelingToe({ouder, kind, ktKind, 300 + 2 * unsigned(soort) + ouder, soort, bhTwijfelachtig});
    }
    for (unsigned n = 0; n < 3; ++n) {
        const std::uint32_t kind = boom.persoon(u"Eigen%1"_s.arg(n), "Berg", gsVrouw, 1880 + int(n));
        // The parents differ in how sure the link is, 0 to 2 for Jan against 3 to 1 for Els, and
        // Jan's order numbers are 1, 2, 0. Values per parent may therefore not be merged into one
        // per child.
        boom->voegKoppelingToe({jan, kind, ktKind, 100, ksBiologisch, n, (n + 1) % 3});
        boom->voegKoppelingToe({els, kind, ktKind, 100, ksBiologisch, 3 - n});
        boom->voegKoppelingToe({jan, kind, ktGetuigeHuwelijk, 100, int(n), n});
        boom->voegKoppelingToe({jan, kind, ktGetuigePartnerschap, 101});
        boom->voegKoppelingToe({jan, kind, ktGetuigeGeboorte, 0, int(n % 2), n});
        boom->voegKoppelingToe({jan, kind, ktGetuigeOverlijden, 0, int(n % 2)});
    }
}
} // namespace

TEST_F(Gedcomexport, SchrijftEenHeelBestand)
{
    Testboom boom;
    ClsPersoon jan;
    // A fixed id makes the expected text predictable: it returns in both @I12@ and RIN 12.
    jan.idSet(12);
    jan.voornaamSet(tekst(boom->voornamen, "Jan"));
    jan.tussenvoegselSet(tekst(boom->tussenvoegsels, "de"));
    // The part between [* and *] is secret and must be missing from both NAME and SURN.
    jan.achternaamSet(tekst(boom->achternamen, "Vries[* (zegt men)*]"));
    jan.geslachtSet(gsMan);
    jan.geboortedatumSet(datum("12-5-1850"));
    jan.geboorteplaatsSet(metAls(boom->plaatsen, "Ede"));
    ASSERT_EQ(boom->voegPersoonToe(jan), 12u);
    // Leaves out the program's own lines, so the sort text "Als Ede" has no place in the expected
    // file.
    PreferencesGedcom.ExportNonStandardTags = false;
    // Starting after this NAME line keeps the program's version out of the comparison, and "$"
    // doesn't occur, so the text runs to the end.
    EXPECT_EQ(
        tussen("2 NAME Kwistel|", "$"),
        "2 CORP Kwistel|1 DATE 15 JUN 2026|2 TIME 12:00:00|1 SUBM @SUBM1@|1 GEDC|2 VERS 5.5|2 FORM LINEAGE-LINKED|"
        "1 CHAR UTF-8|0 @I12@ INDI|1 RIN 12|1 NAME Jan/de Vries/|2 SPFX de|2 SURN Vries|1 SEX M|1 BIRT |2 DATE 12 MAY "
        "1850|"
        "2 PLAC Ede|0 @SUBM1@ SUBM|1 NAME Unknown|0 TRLR|");
    // Read as bytes, because uitvoer decodes the text and replaces the line ends: the byte order
    // mark and CR LF can be seen only here.
    EXPECT_TRUE(leesProefbytes(pad).startsWith("\xEF\xBB\xBF"
                                               "0 HEAD\r\n1 SOUR KWISTEL\r\n2 VERS "));

    PreferencesUser.Street = u"Markt 1"_s;
    PreferencesUser.Place = u"Ede"_s;
    PreferencesUser.Email = u"a@b.nl"_s;
    EXPECT_EQ(tussen("Unknown|", "0 TRLR"), "1 ADDR Markt 1|2 CONT Ede|");
    // The address was already written, but EMAIL comes only with version 5.5.1, and with its at
    // sign doubled.
    PreferencesGedcom.ExportAs551 = true;
    EXPECT_EQ(tussen("Unknown|", "0 TRLR"), "1 ADDR Markt 1|2 CONT Ede|1 EMAIL a@@b.nl|");

    // A kind of burial that has no tag of its own is an event.
    wijzig(12, [&](ClsPersoon& p) {
        p.overledenSet(1);
        p.begrafenistypeSet(3);
        p.begrafenisdatumSet(datum("1900"));
    });
    wijzig(12, [&](ClsPersoon& p) { p.overlijdensnotitieSet(tekst(boom->notities, "Op zee")); });
    // DEAT Y only says that he died, since no date of death is known. The note about the death
    // then stands with the burial event, as a pointer to a record of its own.
    EXPECT_EQ(tussen("PLAC Ede|", "0 @SUBM"),
              "1 DEAT Y|1 EVEN|2 TYPE missing person|2 DATE 1900|2 NOTE @N1@|0 @N1@ NOTE|1 CONC Op zee|");
}

TEST_F(Gedcomexport, SchrijftDatumsEnPerioden)
{
    const std::uint32_t geen = 0;
    // Three numbers are day, month and year; the other dates are parsed. The end {5, 13, 1850}
    // gives a standard line with just the year and a _DATE line with "5 UNKNOWN 1850". With the
    // year 16381 only _DATE remains, and equal begin and end dates give one date without FROM or
    // TO.
    const struct {
        ClsDatum begin, einde;
        const char* regels;
    } gevallen[] = {
        {datum("<0-5-1850"), geen, "2 DATE FROM BEF MAY 1850|"},
        {datum("±?-?-1850"), geen, "2 DATE FROM ABT 1850|"},
        {geen, {5, 13, 1850}, "2 DATE TO 1850|2 _DATE TO 5 UNKNOWN 1850|"},
        {geen, {5, 14, 1850}, "2 DATE TO 1850|2 _DATE TO 5 EMPTY 1850|"},
        {geen, {0, 0, 1850}, "2 DATE TO 1850|2 _DATE TO 0 UNKNOWN 1850|"},
        {geen, {33, 14, 16381}, "2 _DATE TO 16381|"},
        {datum(">15-3-44 BC"), datum(">15-3-44 BC"), "2 DATE AFT 15 MAR 44 BC|"},
        {{5, 13, 1850}, {3, 6, 1860}, "2 DATE FROM 1850 TO 3 JUN 1860|"},
        {{32, 5, 1850}, {3, 6, 16381}, "2 _DATE FROM MAY 1850 TO 3 JUN 16381|"},
    };
    Testboom boom;
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    const std::uint32_t id = boom.persoon("Jan");
    for (const auto& geval : gevallen) {
        feit.begindatum = geval.begin.waarde();
        feit.einddatum = geval.einde.waarde();
        boom->voegFeitToe(id, itemPersoon, feit, false);
        // The text stops at a CHAN line if there is one, since the time of the last change is no
        // part of the period.
        EXPECT_EQ(tussen("1 OCCU |", "0 @SUBM").section("1 CHAN", 0, 0), geval.regels);
        // The fact goes again before the next round; tussen looks at the first OCCU and would
        // otherwise keep finding this one.
        boom->ontkoppelFeit(id, itemPersoon, feit.id);
    }
}

TEST_F(Gedcomexport, VolleStamboomKomtHeelTerug)
{
    Testboom boom;
    vulStamboom(boom);
    EXPECT_EQ(uitvoer().count("|1 FAMC @F100@|2 PEDI adopted|"), 1); // the couple's, in the eyes of other programs
    // Each round starts from the tree that the last one brought back, and is compared with that,
    // so a loss is reported with the character set that caused it.
    for (const int karakterset : {tcUtf8MetMerk, tcAnsel, tcAnsi, tcUtf8, tcUtf16be, tcUtf16le}) {
        PreferencesGedcom.CharacterSet = karakterset;
        PreferencesGedcom.ExportAs551 = karakterset % 2 == 0;
        EXPECT_EQ(heenEnTerug().toStdString(), "") << karakterset;
    }
}

// Other programs drop our own lines, and with them the one that names the couple.
TEST_F(Gedcomexport, GetuigenVanEenHuwelijkOverlevenAnderen)
{
    Testboom boom;
    const std::uint32_t jan = boom.persoon("Jan", "Vos"), els = boom.persoon("Els", "Bos", gsVrouw),
                        ria = boom.persoon("Ria", "Dam", gsVrouw), piet = boom.persoon("Piet", "Kok");
    trouw(jan, els, volleRelatie(100, "A"));
    trouw(jan, ria, volleRelatie(101, "B"));
    boom->voegKoppelingToe({jan, piet, ktGetuigeHuwelijk, 101});
    // Imitates a file that went through another program: without the own lines the couple must be
    // found from the standard ones.
    PreferencesGedcom.ExportNonStandardTags = false;
    // Jan has two marriages, so naming him alone would leave open which one Piet witnessed. The
    // association with Ria points to relation 101.
    EXPECT_TRUE(uitvoer().contains(u"|1 ASSO @I%1@|2 TYPE INDI|2 RELA civil|"_s.arg(ria)));
    importeer(pad);
    EXPECT_EQ(fouten, "");
    int getuigenissen = 0;
    for (const std::uint32_t id : Database->personenlijst.alleIds())
        for (const ClsKoppelingRecord& koppeling : Database->koppelingenVan(id)) {
            if (koppeling.type != ktHuwelijkGetuigd)
                continue;
            ClsRelatieRecord relatie;
            Database->leesRelatie(koppeling.relatieId, 0, 0, relatie, false);
            // The relation may have another id after the import, so its note shows that it is the
            // second marriage.
            EXPECT_EQ(Database->notities.leesTekst(relatie.notitie), "Paar B");
            ++getuigenissen;
        }
    EXPECT_EQ(getuigenissen, 1);
}

TEST_F(Gedcomexport, MeldtTekstenDieTekensVerliezen)
{
    Testboom boom;
    boom.persoon("Zoë", "Müller");
    wijzig(boom.persoon("Jan", "Vos"), [&](ClsPersoon& p) { p.notitieSet(tekst(boom->notities, "20 m², жена")); });
    // The number counts texts, not letters: the note loses at least its four Cyrillic letters but
    // counts once. ASCII can't hold the accents in the name either and gives 2; UTF-8 loses
    // nothing and must bring no message.
    const std::pair<int, int> gevallen[] = {{tcAnsi, 1}, {tcAnsel, 1}, {tcAscii, 2}, {tcUtf8, 0}};
    for (const auto& [karakterset, aantal] : gevallen) {
        PreferencesGedcom.CharacterSet = karakterset;
        if (aantal)
            meldingscript().verwacht(u"andere letter: %1. Met UTF-8"_s.arg(aantal));
        uitvoer();
    }
}

// Wherever the cut falls: what follows half of a doubled at sign may look like a pointer.
TEST_F(Gedcomexport, LangeTekstenKomenHeelTerug)
{
    Testboom boom;
    // Makes 22 people whose text shifts by one character each time. The place where a line is cut
    // thus moves along the doubled at signs, the two spaces and the emoji.
    for (int lengte = 222; lengte <= 243; ++lengte)
        wijzig(boom.persoon("Jan", "Vos"), [&](ClsPersoon& p) {
            const QString text = QString(lengte, u'x') + u"@abc@ en  é😀\r\n@d@ slot van de tekst"_s;
            p.notitieSet(tekst(boom->notities, text));
            p.geboorteplaatsSet(tekst(boom->plaatsen, text));
        });
    EXPECT_EQ(heenEnTerug().toStdString(), "");
}

TEST_F(Gedcomexport, NamenMetScheidingstekensKomenHeelTerug)
{
    // A slash encloses the surname in a NAME line, so slashes inside a name can't stay there.
    // Underscores, a tilde and a prefix without a surname are tried too.
    const struct {
        const char *voornaam, *tussenvoegsel, *achternaam;
    } namen[] = {{"Jan/Johannes", "", "Vos"},      {"Els", "de", "Vries/Fries"}, {"Piet", "van/von", "Berg"},
                 {"Aa/Bb", "van der", "Cc/Dd/Ee"}, {"___", "", "N_N~"},          {"Kees", "van", ""}};
    Testboom boom;
    for (const auto& naam : namen)
        wijzig(boom.persoon("Iemand"), [&](ClsPersoon& p) {
            p.voornaamSet(metAls(boom->voornamen, naam.voornaam));
            p.tussenvoegselSet(tekst(boom->tussenvoegsels, naam.tussenvoegsel));
            p.achternaamSet(tekst(boom->achternamen, naam.achternaam));
        });
    // In NAME the slash of the surname becomes a space; SURN keeps it, and so the round trip can
    // restore it.
    EXPECT_TRUE(uitvoer().contains("|1 NAME Els/de Vries Fries/|2 SURN Vries/Fries|"));
    EXPECT_EQ(heenEnTerug().toStdString(), "");
}

TEST_F(Gedcomexport, FeitenZonderTekstHoudenHunSoort)
{
    Testboom boom;
    const std::uint32_t id = boom.persoon("Jan");
    // Without a text the kind has to come back from the tag or type that the export chose for it.
    for (int soort = fsAdres; soort <= fsVermelding; ++soort) {
        ClsFeitRecord feit;
        feit.soort = soort;
        feit.begindatum = datum("1900");
        boom->voegFeitToe(id, itemPersoon, feit, false);
    }
    EXPECT_EQ(heenEnTerug().toStdString(), "");
}

TEST_F(Gedcomexport, EchteBestandenKomenHeelTerug)
{
    QStringList paden{bontGedcombestand()};
    // The folder with real files is optional; without it only the first file is tried.
    if (const QString map = mapMetEchteBestanden(); !map.isEmpty())
        paden << map + "royal92.ged" << map + "torture551.ged";
    PreferencesGedcom.CharacterSet = tcAnsel;
    // Hides the member of the same name here. heenEnTerug still writes to uit.ged, so the files
    // that are read stay as they were.
    for (const QString& pad : paden) {
        // What this first import makes of the file is the starting point. Its errors aren't looked
        // at, and heenEnTerug clears them before it checks its own.
        importeer(pad);
        EXPECT_EQ(heenEnTerug().toStdString(), "") << pad.toStdString();
    }
}

TEST_F(Gedcomexport, InstellingenLatenWeg)
{
    Testboom boom;
    vulStamboom(boom);
    auto& k = PreferencesGedcom;
    // Pairs a setting with a pattern for the lines that it governs. A _PEDI line is exempt from
    // the first one, and the sources are sought with their at sign, because the header has a SOUR
    // line of its own.
    const std::pair<Instellingen::Vlag*, const char*> gevallen[] = {{&k.ExportNonStandardTags, R"(\|\d _(?!PEDI))"},
                                                                    {&k.ExportSource, "SOUR @|@ SOUR"},
                                                                    {&k.ExportCode, "REFN"},
                                                                    {&k.ExportWitness, "ASSO"},
                                                                    {&k.ExportImage, "OBJE\\b"},
                                                                    {&k.ExportNoteBirth, "Geboren"},
                                                                    {&k.ExportNoteDeath, "Overleden"},
                                                                    {&k.ExportNotePerson, "Regel"},
                                                                    {&k.ExportNotePublish, "Gevraagd"},
                                                                    {&k.ExportNoteRelation, "Paar R"},
                                                                    {&k.UseSpfx, "SPFX"},
                                                                    {&k.ExportFactAddress, "RESI"},
                                                                    {&k.ExportFactOccupation, "OCCU"},
                                                                    {&k.ExportFactMention, "vermelding"}};
    const QString alles = uitvoer();
    for (const auto& [vlag, patroon] : gevallen) {
        // The pattern must first occur with everything on, or its absence afterwards would prove
        // nothing. Each setting is put back, so that the next one is tested alone.
        EXPECT_TRUE(alles.contains(QRegularExpression(patroon))) << patroon;
        *vlag = false;
        EXPECT_FALSE(uitvoer().contains(QRegularExpression(patroon))) << patroon;
        *vlag = true;
    }
    // The secret text and the picture that isn't public are already missing with the settings as
    // they start.
    EXPECT_FALSE(alles.contains("geheim") || alles.contains("Q15.jpg"));
    k.ImageOne = true;
    EXPECT_EQ(uitvoer().count("1 OBJE"), 2); // one of each partner
}

TEST_F(Gedcomexport, PrivacyfilterLaatNietsDoor)
{
    Testboom boom;
    // One old person who gave permission, one born too recently to be shown, and one who is old
    // enough but objects. Everything that must stay hidden has GEHEIM in it or can be known by its
    // year.
    const std::uint32_t oud = boom.persoon("Oud", "Zand", gsMan, 1800), jong = boom.persoon("", "", gsVrouw, 2001),
                        bezwaar = boom.persoon("GEHEIM", "GEHEIM", gsMan, 1700);
    wijzig(oud, [](ClsPersoon& p) { p.toestemmingTotPublicatieSet(1); });
    wijzig(bezwaar, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(1); });
    vulLeven(jong, "GEHEIM");
    vulFeiten(jong, "GEHEIM");
    trouw(oud, jong, volleRelatie(100, "GEHEIM"));
    boom->voegKoppelingToe({bezwaar, oud, ktKind, 101});
    const std::uint32_t kind = boom.persoon("Kind", "Aa", gsMan, 1830);
    for (const std::uint32_t ouder : {oud, jong}) {
        boom->voegKoppelingToe({ouder, kind, ktKind, 100});
        boom->voegKoppelingToe({kind, ouder, ktGetuigeGeboorte});
        boom->voegKoppelingToe({ouder, kind, ktGetuigeOverlijden});
    }
    boom->voegKoppelingToe({oud, kind, ktGetuigeHuwelijk, 100});
    // Each parent has two witness links with the child, and the wedding adds a fifth. With the
    // filter on only the two between Oud and Kind are left.
    EXPECT_EQ(uitvoer().count("1 ASSO"), 5);

    const Privacystatus::Wacht metFilter(pfsToepassen);
    const auto controleer = [&](int personen, const QString& geheim) {
        const QString text = uitvoer();
        EXPECT_EQ(text.count("@ INDI"), personen);
        EXPECT_EQ(text.count("ASSO"), 2);
        // The year 2001 is that of the young person's birth and of the dates in volleRelatie, 1700
        // that of the one who objects, so dates are caught as well as texts.
        EXPECT_FALSE(text.contains(QRegularExpression(geheim + "|2001|1700"))) << text.toStdString();
        EXPECT_LT(text.indexOf("Oud/Zand"), text.indexOf("Kind/Aa")); // by number, not by name
        return text;
    };
    // The young person is left out entirely, and so the family may not have a WIFE line either.
    controleer(2, "GEHEIM|WIFE");
    PreferencesPrivacy.PublishNothing = false;
    PreferencesPrivacy.PublishText = true;
    // She now appears, but with a fixed text for a name and no more than her number, sex and
    // family after it.
    EXPECT_TRUE(controleer(3, "GEHEIM")
                    .contains(QRegularExpression(
                        uR"(1 NAME /Niet publiceren/\|2 _NEW\|3 TYPE \d+\|1 SEX F\|1 FAMS @F100@\|)"_s)));
    PreferencesPrivacy.PublishName = true;
    // The word may now occur in the given name, call name and surname, where it follows "Jan ",
    // "Roep" or "Berg". Anywhere else, such as in a place or a note, it still counts as a leak.
    controleer(3, "(?<!Jan |Roep|Berg)GEHEIM");
}

TEST_F(Gedcomexport, SchrijftAlleenDeWeergave)
{
    Testboom boom;
    vulStamboom(boom);
    // Person 2 is Els. Once she is out of the view the note of her marriage must go too, while the
    // others stay.
    boom->personenlijst.verwijderUitSelectie(boom->geefPersoon(2));
    const QString text = uitvoer();
    EXPECT_FALSE(text.contains("Els") || text.contains("Paar R"));
    EXPECT_EQ(text.count("@ INDI"), boom->personenlijst.aantalPersonen() - 1);
    // An empty view still gives a file, as uitvoer demands, but one without people.
    boom->personenlijst.leegSelectie();
    EXPECT_FALSE(uitvoer().contains("INDI"));
}

TEST_F(Gedcomexport, LaatEenEerderBestandHeel)
{
    Testboom boom;
    vulStamboom(boom);
    schrijfProefbestand(pad, "eerder");
    // The name is given without an extension, yet the question is about uit.ged. Answer 7 stops
    // the export; answer 6 below lets it go on.
    meldingscript().verwacht(u"uit.ged bestaat al."_s, 7);
    EXPECT_EQ(exporteer(testmap() + "uit"), GedcomExport::afgebroken);
    {
        // Holds the file open, so replacing it fails even after the user agreed. The block ends
        // that before the next case.
        const Bestandsstroom bezet(pad, Bestandsstroom::lezen);
        meldingscript().verwacht(u"Wilt u het vervangen?"_s, 6);
        meldingscript().verwacht(u"kan niet overschreven worden"_s);
        EXPECT_EQ(exporteer(pad), GedcomExport::mislukt);
    }
    {
        // Writing breaks off after 2000 bytes, as on a full disk. The tree has to be big enough to
        // get there, and the earlier file must still have its old content at the end.
        const Stroomuitval volleSchijf(2000, Stroomuitval::bytes);
        meldingscript().verwacht(u"niet geschreven"_s);
        EXPECT_EQ(GedcomExport(*boom).exporteer(pad, Antwoord::ja), GedcomExport::mislukt);
    }
    // The first name uses a file as a folder, the second is a folder without a file name.
    for (const QString& naam : QStringList{pad + "/map/uit.ged", testmap()}) {
        meldingscript().verwacht(u"De opgegeven padnaam is niet correct."_s);
        EXPECT_EQ(exporteer(naam), GedcomExport::mislukt);
    }
    EXPECT_EQ(leesProefbytes(pad), "eerder");

    // The missing folder is made, and .ged is added unless the name already ends in it, in
    // capitals or not.
    EXPECT_EQ(exporteer(testmap() + "nieuw/a.txt"), GedcomExport::geschreven);
    EXPECT_EQ(exporteer(testmap() + "nieuw/b.GED"), GedcomExport::geschreven);
    EXPECT_EQ(QDir(testmap() + "nieuw").entryList(QDir::Files), QStringList({"a.txt.ged", "b.GED"}));
}

TEST_F(Gedcomexport, KopieertAlleenUitDeMateriaalmap)
{
    Testboom boom;
    const QString map = testmap() + "materiaal/", kopie = testmap() + "uit (Materiaal)/";
    NsEigenschappen::waarden.Files = map;
    // Each file has its own name as content, so a copy can be recognised. The last one lies just
    // outside the material folder.
    for (const char* naam : {"a/een.jpg", "twee.jpg", "drie.jpg", "../buiten.jpg"})
        schrijfProefbestand(map + naam, naam);
    // Another file already has this name, so the copy must become twee_2.jpg and leave it alone.
    schrijfProefbestand(kopie + "twee.jpg", "was er al");
    const std::uint32_t id = boom.persoon("Jan");
    // A leading backslash, another case and a full path still lead to files in the folder. The
    // last two, one outside it and one that doesn't exist, may not be copied.
    for (const QString& bestand :
         QStringList{"\\A\\een.jpg", "twee.jpg", map + "drie.jpg", "..\\buiten.jpg", "weg.jpg"})
        koppelMateriaal(id, bestand);
    PreferencesGedcom.ImageCopy = true;
    // The second export finds its own copies and uses them again; otherwise twee_3.jpg would turn
    // up in the list.
    for (int keer = 0; keer < 2; ++keer) { // the second time everything is there
        meldingscript().verwacht(u":\r\n..\\buiten.jpg\r\nweg.jpg (bestaat niet)"_s);
        meldingscript().verwacht(kopie + u"\r\ntwee.jpg"_s); // may show who is hidden now
        EXPECT_EQ(GedcomExport(*boom).exporteer(testmap() + "uit", Antwoord::ja), GedcomExport::geschreven);
        EXPECT_EQ(QDir(kopie).entryList(QDir::Files), QStringList({"drie.jpg", "twee.jpg", "twee_2.jpg"}));
    }
    EXPECT_EQ(leesProefbytes(kopie + "twee.jpg"), "was er al");
    for (const char* naam : {"a/een.jpg", "twee_2.jpg", "drie.jpg"}) {
        // Taking out "_2" gives the original name, which is what the file contains.
        EXPECT_EQ(leesProefbytes(kopie + naam), QByteArray(naam).replace("_2", ""));
        EXPECT_TRUE(leesProefbytes(pad).contains(QByteArray("2 FILE uit (Materiaal)/") + naam + "\r\n")) << naam;
    }
    // A file that isn't copied keeps the path as it was entered.
    EXPECT_TRUE(leesProefbytes(pad).contains("2 FILE ..\\buiten.jpg\r\n2 FORM jpg\r\n"));
}

// Reports and exports go where the user says, and he may pick the tree itself or a link to it.
TEST(OpenStamboom, WordtDoorNietsVervangen)
{
    Testboom boom;
    boom.persoon(u"Els"_s, u"Vos"_s);
    ASSERT_TRUE(boom->bewaar());
    const QByteArray heel = leesProefbytes(boom.pad);
    const QString koppeling = testmap() + u"uit.ged"_s, melding = u"is momenteel geopend en kan niet overschreven"_s;
    ASSERT_TRUE(QFile::link(boom.pad, koppeling));
    // The full path, a path with "./" in it and a link all lead to the open tree, so comparing the
    // names as text would not be enough.
    for (const QString& naam : {boom.pad, testmap() + u"./Familie.kwsb"_s, koppeling}) {
        meldingscript().verwacht(melding);
        EXPECT_TRUE(NsBestand::weigerOpenStamboom(naam)) << naam.toStdString();
    }
    // Permission to overwrite, given in advance, doesn't count for the open tree.
    meldingscript().verwacht(melding);
    EXPECT_EQ(GedcomExport(*boom).exporteer(koppeling, Antwoord::ja), GedcomExport::afgebroken);
    // Adding to the end would damage the tree just as replacing it would, so every mode has to
    // throw.
    for (const auto modus : {bmOverwrite, bmAppend, bmIfNewer}) {
        ClsSjabloonBestand uitvoer(nullptr, koppeling, modus);
        EXPECT_THROW(uitvoer.Open(ClsSjabloonBestand::voorSchrijven), EInGebruik);
    }
    EXPECT_EQ(leesProefbytes(boom.pad), heel);

    // Another name in the same folder is allowed, and after closing so is the link: the refusal
    // holds only for the tree that is open.
    EXPECT_FALSE(NsBestand::weigerOpenStamboom(testmap() + u"Familie.ged"_s));
    boom.sluit();
    EXPECT_FALSE(NsBestand::weigerOpenStamboom(koppeling));
}
