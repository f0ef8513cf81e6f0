/*
 * Links, unlinks and corrects relatives through the database's own operations and checks that
 * families come out whole. Actions are short texts such as "ouder Jan An 3", which one method
 * carries out; the results are read back as GEDCOM families and as the children listed under each
 * relation. One test runs fixed sequences with known outcomes, the other runs random ones and
 * checks the rules for links after each step. Persons are addressed by first name through a map,
 * because deleting and adding them again can change their ids.
 */
#include "database/gezinnen.h"
#include "database/records/clsPersoonNieuw.h"
#include "gedcom/gedcomExport.h"
#include "hulp/testboom.h"
#include "services/nsTekstbestand.h"
#include "templates/sets/verwanten.h"
#include <QRegularExpression>
#include <random>

using namespace Qt::StringLiterals;

// A family stays one family, whatever the user links, unlinks and corrects, and in whatever order.

namespace
{
// Says yes to what he asked for himself, and to further proposals what `voorstellen` says.
struct Gebruiker : IMeldingen {
    // Takes over all messages for as long as it lives; the destructor gives them back to the
    // previous receiver.
    Gebruiker() : vorige(zetMeldingen(this)) {}
    ~Gebruiker() override { zetMeldingen(vorige); }
    // Anything that isn't a question is kept in gemeld, so a test can demand that nothing was
    // reported. The question about ending a link gets yes, since the action itself asked for it.
    Antwoord toon(const Vraag& vraag) override
    {
        if (vraag.soort != Soort::vraag)
            gemeld << vraag.text;
        return {vraag.text.startsWith(u"Koppeling opheffen") ? int(knopJa) : voorstellen};
    }
    // No by default, so the fixed cases get only what they ask for; the random test changes it at
    // each step.
    int voorstellen = knopNee;
    QStringList gemeld;

private:
    IMeldingen* const vorige;
};

class Gezinnen : public ::testing::Test
{
protected:
    Testboom boom;
    // Declared after the tree and so destroyed before it: the earlier receiver of messages is back
    // by the time the tree goes.
    Gebruiker gebruiker;
    // Sorted by name, which keeps the random choice of persons the same whatever ids they have.
    std::map<QString, std::uint32_t> ids;

    void SetUp() override
    {
        for (const char* naam : {"Jan", "Wim"})
            ids[naam] = boom.persoon(naam);
        for (const char* naam : {"Els", "Ria", "An", "Bo"})
            ids[naam] = boom.persoon(naam, {}, gsVrouw);
    }
    QString naam(std::uint32_t id) const { return boom->voornamen.leesTekst(boom->geefPersoon(id).voornaamGet()); }

    // Deletes him; another one takes his place.
    void vernieuw(const QString& wie)
    {
        // The copy is needed after the deletion, for the sex of the new person. An id may be given
        // out again, so a link left behind by the deletion could turn up at the newcomer.
        const ClsPersoon persoon = boom->geefPersoon(ids.at(wie));
        boom->verwijderPersoon(persoon);
        ids[wie] = boom.persoon(wie, {}, persoon.geslachtGet());
    }

    // The form is "action a b kind". A missing kind becomes 0, and an unknown name throws in at().
    // For "ouder", "kind" and "los" the first person is the parent and the second the child.
    void doe(const QString& actie)
    {
        const QStringList woorden = actie.split(u' ');
        const QString& wat = woorden[0];
        const std::uint32_t a = ids.at(woorden[1]), b = ids.at(woorden[2]);
        const int soort = woorden.value(3).toInt();
        if (wat == u"trouw") {
            ClsPersoonNieuw nieuw;
            nieuw.persoon = boom->geefPersoon(b);
            nieuw.soort = rvHuwelijk;
            boom->koppelPartner(a, nieuw);
        } else if (wat == u"scheid") {
            boom->ontkoppelPartner(boom->zoekKoppeling(a, b, ktPartner));
        } else if (wat == u"kind") {
            ClsPersoonKoppelingen partners;
            boom->zoekGekoppeldePersonen(a, ktPartner, boom->geefPersoon(a).partnersGesorteerdGet(), partners);
            // The number serves twice: as the kind of parenthood and to pick a partner. With two
            // partners, 3 gives row 1; without partners, row -1 and partner 0 mean a single
            // parent.
            const int rij = partners.isLeeg() ? -1 : soort % partners.aantal();
            boom->koppelKind(a, rij < 0 ? 0 : partners[rij].persoon.idGet(), rij, b, soort);
        } else if (wat == u"ouder") {
            boom->koppelOuder(a, 0, b, soort);
        } else if (wat == u"los") {
            const ClsKoppelingRecord link = boom->zoekKoppeling(a, b, ktKind);
            boom->ontkoppelOuderEnKind(a, 0, b, {link, boom->geefPersoon(b)});
        } else { // the kind, corrected in the window of the first
            const ClsKoppelingRecord alsKind = boom->zoekKoppeling(a, b, ktKind);
            // An id1 of 0 means that b is not a's child; then b must be the parent, and the link
            // is taken as a sees it. Thus "soort Jan An" and "soort An Jan" correct the same
            // parenthood from either side.
            boom->wijzigOuderschap(alsKind.id1 ? alsKind : boom->zoekKoppeling(a, b, ktOuder), soort);
        }
    }

    // "Jan+Els: An Bo", a line for each family of the GEDCOM file.
    QString inGedcom()
    {
        const QString pad = testmap() + "uit.ged";
        EXPECT_EQ(GedcomExport(*boom).exporteer(pad, ::Antwoord::ja), GedcomExport::geschreven);
        QStringList gezinnen;
        eTekstcodering codering;
        // Splitting at "\n0 " gives one string for each record and removes its level number, which
        // is why the pattern begins at the @.
        const QStringList records = NsBestand::LeesTekstBestandInBuffer(pad, codering).split("\n0 ");
        for (const QString& fam : records.filter(QRegularExpression("^@F\\d+@ FAM"))) {
            QStringList ouders, kinderen;
            static const QRegularExpression lid("1 (HUSB|WIFE|CHIL) @I(\\d+)@");
            // The number in @I..@ is used as the id of the person, to get back to the name.
            for (const auto& regel : lid.globalMatch(fam))
                (regel.captured(1) == u"CHIL" ? kinderen : ouders) << naam(regel.captured(2).toUInt());
            kinderen.sort();
            // Children and families are sorted so that the order in the file doesn't matter;
            // parents keep their order. A family without children ends at the colon, as in
            // "Jan+Ria:", whereas inParenteel leaves a space behind it.
            gezinnen << ouders.join(u'+') + u':' + (kinderen.isEmpty() ? QString() : u' ' + kinderen.join(u' '));
        }
        gezinnen.sort();
        return gezinnen.join("; ");
    }

    // "Els: An Bo", a line for each relation of this person with the children that the Parenteel lists under it.
    QString inParenteel(std::uint32_t id)
    {
        QStringList relaties;
        const ClsPersoon persoon = boom->geefPersoon(id);
        // After a divorce no partner link is left, so the result is empty even when the GEDCOM
        // file still has the family.
        for (const ClsKoppelingRecord& link : boom->koppelingenVan(id)) {
            if (link.type != ktPartner)
                continue;
            ClsSjabloonSetPersonen kinderen(*boom);
            NsSjabloonParserHelper::voegKinderenVanRelatieToe(*boom, persoon, link, kinderen);
            QStringList namen;
            for (const auto& kind : kinderen.momentopname())
                namen << naam(kind.element->idGet());
            namen.sort();
            relaties << naam(link.id2) + ": " + namen.join(u' ');
        }
        return relaties.join("; ");
    }

    // The rules that must hold after any action, checked over the whole tree instead of only the
    // two persons involved.
    void controleer()
    {
        EXPECT_TRUE(kinderenBuitenRelatie(*boom).empty());
        std::set<std::uint32_t> relaties;
        // The numbers of the relations that exist now; the links below are held against these.
        for (const ClsRelatieIndexRecord& relatie : boom->relatieIndex.leesAlle())
            relaties.insert(relatie.relatieId);
        for (const ClsKoppelingRecord& link : boom->koppelingen.leesAlle()) {
            SCOPED_TRACE((naam(link.id1) + u' ' + naam(link.id2)).toStdString());
            ClsKoppelingRecord terug = link;
            draaiKoppelingOm(terug);
            // Each link is stored from both sides, so its mirror image must be found too; a
            // negative position means it is absent.
            EXPECT_GE(boom->koppelingen.bepaalPositieInIndexbestand(terug, ClsDatabase::vergelijkKoppelingrecords), 0);
            if (link.type == ktPartner) {
                EXPECT_TRUE(relaties.contains(link.relatieId));
            } else if (link.type == ktOuder) {
                ClsRelatieRecord relatie(link.relatieId);
                boom->leesRelatieRecord(relatie);
                // A parent link may carry a number that is no relation in the index. If it is one,
                // the parenthood must be biological and the child must be the biological child of
                // both partners, not just of the one in this link.
                EXPECT_TRUE(!relaties.contains(link.relatieId) ||
                            (link.subsoort == ksBiologisch && boom->isBiologischKind(relatie.persoon1, link.id1) &&
                             boom->isBiologischKind(relatie.persoon2, link.id1)));
            }
        }
    }
};
} // namespace

// Jan and Els have An and Bo, unless a case begins otherwise.
TEST_F(Gezinnen, BlijvenEenGezin)
{
    // Ends in a comma, so that a case can put its own actions straight behind it.
    const QString paar = u"trouw Jan Els,ouder Jan An,ouder Els An,ouder Jan Bo,ouder Els Bo,"_s;
    // The two outcomes can differ. After "soort Jan An 3" the file has An under Els and under Jan
    // separately and only Bo under both, while the list under Jan and Els still has both children.
    // After a divorce and new marriages, An and Bo stay with Jan and Els, and the new families are
    // empty.
    const struct {
        QString acties, gedcom, vanJan;
    } gevallen[] = {
        {u"ouder Els An,trouw Jan Els,ouder Jan An 3,soort Jan An 0"_s, "Jan+Els: An", "Els: An"},
        {u"ouder Els An,trouw Jan Els,ouder Jan An 3,soort An Jan 0"_s, "Jan+Els: An", "Els: An"},
        {u"ouder Els An,ouder Jan An 3,soort Jan An 0"_s, "Jan+Els: An", "Els: An"},
        {u"ouder Els An,trouw Jan Els,ouder Jan An 3,ouder Jan An"_s, "Jan+Els: An", "Els: An"},
        {u"trouw Jan Els,ouder Jan An 1,ouder Els An 1,soort Jan An 0,soort An Els 0"_s, "Jan+Els: An", "Els: An"},
        {paar + "soort Jan An 3", "Els: An; Jan+Els: Bo; Jan: An", "Els: An Bo"},
        {paar + "soort Jan An 3,soort Jan An 2,soort An Jan 0", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "soort An Jan 1,soort An Els 1,soort An Jan 0,soort An Els 0", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "scheid Jan Els", "Jan+Els: An Bo", ""},
        {paar + "scheid Jan Els,trouw Els Jan", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "scheid Jan Els,los Jan Bo,ouder Jan Bo", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "los Jan An,scheid Jan Els,los Els Bo,ouder Jan An,ouder Els Bo", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "trouw Jan Els,scheid Jan Els", "Jan+Els: An Bo", "Els: An Bo"},
        {paar + "scheid Jan Els,trouw Jan Ria,trouw Wim Els", "Jan+Els: An Bo; Jan+Ria:; Wim+Els:", "Ria: "},
        {paar + "trouw Jan Ria,los Els An,ouder Ria An", "Jan+Els: Bo; Jan+Ria: An", "Els: Bo; Ria: An"},
    };
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.acties.toStdString());
        for (const QString& actie : geval.acties.split(u',', Qt::SkipEmptyParts))
            doe(actie);
        EXPECT_EQ(inGedcom(), geval.gedcom);
        EXPECT_EQ(inParenteel(ids["Jan"]), geval.vanJan);
        EXPECT_EQ(gebruiker.gemeld, QStringList());
        // Replacing everybody removes all links, so the next case starts with unrelated persons.
        // The keys stay the same and only the ids change, so the loop over the map remains valid.
        for (const auto& [wie, id] : ids)
            vernieuw(wie);
    }
}

// Whatever is done in whatever order: both halves of a link agree, a child of two partners stands in their relation,
// and nobody else's link has the number of a relation. Then a repair has nothing to do.
TEST_F(Gezinnen, BlijvenHeelNaWillekeurigeBewerkingen)
{
    // A fixed seed makes a failure repeatable. The remainder is used instead of a standard
    // distribution, whose results may differ between libraries.
    std::mt19937 toeval(29);
    const auto kies = [&](int uit) { return int(toeval() % unsigned(uit)); };
    // A word that is listed twice is chosen twice as often.
    const char* const acties[] = {"trouw", "scheid", "ouder", "ouder", "kind", "kind", "los", "soort", "soort"};
    QStringList gedaan;
    // Skipped steps count too, so fewer than 800 actions are carried out. It stops at the first
    // failure, while the trace still shows what led to it.
    for (int stap = 0; stap < 800 && !HasFailure(); ++stap) {
        const auto wie = [&] { return std::next(ids.begin(), kies(int(ids.size())))->first; };
        const QString a = wie(), b = wie();
        gebruiker.voorstellen = kies(2) ? IMeldingen::knopJa : IMeldingen::knopNee;
        const int kans = kies(40);
        if (a == b)
            continue;
        if (kans == 0) {
            gedaan << "verwijder " + a;
            vernieuw(a);
        } else if (kans == 1) {
            gedaan << "geslacht " + a;
            const ClsPersoon oud = boom->geefPersoon(ids[a]);
            ClsPersoon nieuw = oud;
            nieuw.geslachtSet(unsigned(kies(3)));
            boom->schrijfPersoon(oud, nieuw, false);
        } else {
            const QString wat = acties[kies(std::size(acties))];
            const ClsKoppelingRecord partner = boom->zoekKoppeling(ids[a], ids[b], ktPartner),
                                     kind = boom->zoekKoppeling(ids[a], ids[b], ktKind),
                                     ouder = boom->zoekKoppeling(ids[a], ids[b], ktOuder);
            // Only an existing link can be ended or corrected. Adding is not held back, so pairs
            // that are already linked get linked again.
            if ((wat == u"scheid" && !partner.id1) || (wat == u"los" && !kind.id1) ||
                (wat == u"soort" && !kind.id1 && !ouder.id1))
                continue;
            // Kind 0 comes up in six of ten cases: half the time directly, and once in five in the
            // other half.
            const int soort = kies(2) ? 0 : kies(5);
            gedaan << u"%1 %2 %3 %4"_s.arg(wat, a, b).arg(soort) +
                          (gebruiker.voorstellen == IMeldingen::knopJa ? " ja" : "");
            // The line in the log is also the command; only its first four words are passed on,
            // without the "ja" that records the answer to proposals.
            doe(gedaan.back().section(u' ', 0, 3));
        }
        // The last twelve actions are enough to see what led to a failure; the maximum keeps the
        // start from going below 0 in the first steps.
        SCOPED_TRACE(gedaan.mid(std::max<qsizetype>(0, gedaan.size() - 12)).join(", ").toStdString());
        controleer();
    }
}
