// Every road by which data leave the program, with a text of its own in each field of the living.
#include "check/clsControleRegel.h"
#include "check/overzichten.h"
#include "check/tekstonderhoud.h"
#include "database/stamboomkopie.h"
#include "gedcom/gedcomExport.h"
#include "hulp/overzichtvanger.h"
#include "hulp/sjabloonproef.h"
#include "hulp/volleboom.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "kinship/verwantschapsoverzicht.h"
#include "lists/clsAantekeningen.h"
#include "lists/clsRapportIntern.h"
#include "lists/kalender.h"
#include "lists/personenkolommen.h"
#include "online/clsMyHeritageMatchApi.h"
#include "platform/bestandssysteem.h"
#include "reports/standaardsjablonen.h"
#include "reports/wizard/wizardsjabloon.h"
#include "selection/nsGroepen.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/personenkolom.h"
#include "templates/sjabloontokens.h"
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace
{
// The constructor builds one tree in which living, dead and partly secret people are relatives of
// each other, and turns on all that reports can show. gaAlleWegen then sends that tree through
// each exit in turn and hands the result as text to keur, which fails on a word that had to stay
// inside. Sjabloonproef supplies the tree and the template runs.
struct Uitgangen : testing::Test, Sjabloonproef {
    // The last two have a secret part in each text.
    static constexpr std::uint32_t dode = 1, weduwe = 2, jongen = 3, dodeVrouw = 4, open = 5, openVrouw = 6;
    // Stands in every date of the living and of the marriage with the widow, so that finding the
    // year 2013 in an output betrays a leak. The split-off tree is searched for the raw value as
    // well.
    std::uint32_t geboren = ClsDatum(13, 7, 2013).waarde();
    // Must go together with PublishName: verboden then drops the name fields, and gaAlleWegen
    // skips the search service, whose request may not hold these names under any setting.
    bool metNaam = false;

    Uitgangen()
    {
        Privacystatus::zet(pfsNietToepassen);
        Volleboom::vul(6, open);
        // Only 2 and 3 are alive. All others are dead and born in 1850, so the year 2013 cannot
        // come from them. Odd numbers become men and even ones women.
        for (const std::uint32_t id : boom->personenlijst.alleIds())
            wijzig(id, [&](ClsPersoon& p) {
                const bool leeft = id == weduwe || id == jongen;
                p.geslachtSet(id % 2 ? gsMan : gsVrouw);
                p.overledenSet(!leeft);
                p.geboortedatumSet(leeft ? geboren : ClsDatum(1, 2, 1850).waarde());
            });
        // The boy is a child of the dead man from relation 1002, the marriage with the widow. A
        // report about the dead man therefore runs into two living people.
        boom->voegKoppelingToe({dode, jongen, ktKind, 1000 + weduwe});
        ClsRelatieRecord huwelijk;
        boom->leesRelatie(1000 + weduwe, dode, weduwe, huwelijk, false);
        // The marriage is also reached through the dead husband. With the same date in all four
        // fields, the one search for 2013 covers them too.
        for (auto datum : {&ClsRelatieRecord::ondertrouwDatum, &ClsRelatieRecord::burgerlijkDatum,
                           &ClsRelatieRecord::kerkelijkDatum, &ClsRelatieRecord::scheidingDatum})
            huwelijk.*datum = geboren;
        EXPECT_TRUE(boom->schrijfRelatie(huwelijk, false));
        // The picture hangs on the dead man but belongs to his marriage with a living woman. Its
        // caption is one of the words that keur refuses, although publiceren is 1.
        ClsMateriaalRecord foto(boom->materiaalteksten.voegTekstToe(u"trouwfoto.jpg"_s, true));
        foto.pad = foto.id;
        ClsMateriaalJoinRecord koppeling;
        koppeling.publiceren = 1;
        koppeling.omschrijving = boom->materiaalteksten.voegTekstToe(u"Bruidspaar"_s, true);
        koppeling.MateriaalGebeurtenis = fgRelatie;
        koppeling.GebeurtenisId = 1000 + weduwe;
        boom->voegMateriaalToe(dode, itemPersoon, foto, koppeling, false);

        // Makes 5 and 6 the parents of the dead man, from relation 1006, so that their secret
        // parts also lie within reach of a report that starts with him.
        for (const std::uint32_t ouder : {open, openVrouw})
            boom->voegKoppelingToe({ouder, dode, ktKind, 1000 + openVrouw});
        // Witnesses are a side road to the living: they turn up at the birth of 1 and at the
        // marriage of 5, outside the family links.
        for (const std::uint32_t getuige : {jongen, weduwe, open}) {
            boom->voegKoppelingToe({dode, getuige, ktGetuigeGeboorte, 0, 1});
            boom->voegKoppelingToe({open, getuige, ktGetuigeHuwelijk, 1000 + openVrouw});
        }
        ClsAantekeningen aantekeningen(*boom);
        aantekeningen.wijzig(aantekeningen.voegToe(ClsAantekeningen::geen, u"Titel"_s), u"Titel [*Geheimdeel*]"_s,
                             u"Tekst [*Geheimdeel*]"_s);
        ClsFeitRecord adres;
        adres.soort = fsAdres;
        adres.postcodeSet(u"[*2300 ZZ*]"_s);
        boom->voegFeitToe(open, itemPersoon, adres, false);
        PreferencesPrivacy.Active = true;
        PreferencesReport.Gendex = true;
        auto& keuze = PreferencesReportText; // all that a report can hold
        // An option left off would hide its field and let a leak in it pass unnoticed.
        for (auto* vlag :
             {&keuze.PublishSource,       &keuze.PublishWitness,    &keuze.PublishChildren,   &keuze.PublishImage,
              &keuze.PublishNoteBirth,    &keuze.PublishNoteDeath,  &keuze.PublishNotePerson, &keuze.PublishNotePublish,
              &keuze.PublishNoteMarriage, &keuze.PublishAddress,    &keuze.PublishOccupation, &keuze.PublishFunction,
              &keuze.PublishLordship,     &keuze.PublishDecoration, &keuze.PublishEducation,  &keuze.PublishPredicate,
              &keuze.PublishReligion,     &keuze.PublishTitle,      &keuze.PublishMention,    &keuze.PublishAdditional})
            *vlag = true;
        plaatsStandaardsjablonen();
    }
    // The status is shared by the whole program, so a filter left on would reach into the next
    // test.
    ~Uitgangen() override { Privacystatus::zet(pfsNietToepassen); }

    // Writing takes the old record beside the new one, so the change is made on a copy. An
    // assertion that fails here ends only this method, not the test.
    void wijzig(std::uint32_t id, const std::function<void(ClsPersoon&)>& hoe)
    {
        const ClsPersoon oud = boom->geefPersoon(id);
        ClsPersoon nieuw = oud;
        hoe(nieuw);
        ASSERT_TRUE(boom->schrijfPersoon(oud, nieuw, false));
    }

    // The names of the living may be seen where the settings say so; their marriages are as secret as they are.
    QStringList verboden() const
    {
        // Builds the words from carrier, field code and number: carrier 1, code 7 and the widow
        // give "t1-7-2". Fields of a relation are sought under 2 and 4, the others under 2 and 3.
        // Name fields drop out while metNaam is set.
        QStringList uit;
        for (const Tekstveld& veld : tekstvelden()) {
            const bool isNaam =
                veld.plek.drager == Tekstdrager::persoon &&
                (veld.lijst == kbAchternaam || veld.lijst == kbVoornaam || veld.lijst == kbTussenvoegsel);
            const bool isRelatie = veld.plek.drager == Tekstdrager::relatie;
            for (const std::uint32_t n : {weduwe, isRelatie ? dodeVrouw : jongen})
                if (!isNaam || !metNaam)
                    uit << u"t%1-%2-%3"_s.arg(int(veld.plek.drager)).arg(veld.code).arg(n);
        }
        return uit;
    }
    // An empty text would pass every search below, so a road that yields nothing has to fail
    // first.
    void keur(const QString& weg, const QString& tekst) const
    {
        EXPECT_FALSE(tekst.isEmpty()) << weg.toStdString();
        for (const QString& woord : verboden() + QStringList{u"Geheimdeel"_s, u"2300 ZZ"_s, u"2013"_s, u"Bruidspaar"_s})
            EXPECT_FALSE(tekst.contains(woord)) << weg.toStdString() << ": " << woord.toStdString();
    }
    // The catcher must exist before the page is added. If no page arrives, value(0) gives an empty
    // text and keur reports that.
    void keurOverzicht(const QString& weg, const QString& html) const
    {
        const Overzichtvanger vanger;
        ClsRapportIntern(weg).voegToe(html);
        keur(weg, vanger.paginas.value(0));
    }

    // Everything that a template can say, of everybody and from everybody's family.
    QString alleWoorden()
    {
        // The function Alles prints each word once, and the blocks added below call it for every
        // kind of relative, fact and picture. Its %1 is filled last, when the word list is
        // complete.
        QString woorden,
            uit = u"_FUNCBEGI(Alles)%1\n_FUNCEND _SETDEF(\"K\")_SETFILL(\"K\",_FAMIFILE)_SETBEGI(\"K\")Alles "_s;
        // Only words that give a value by themselves can stand loose in the function; those that
        // need parameters, or belong inside a parameter list, are left out.
        for (const ClsSjabloonIdentifier& woord : ClsSjabloonTokens::tabel())
            if (woord.heeft(tvWaarde) && !woord.heeft(tvParametersNodig) && !woord.heeft(tvInParameterlijst))
                woorden += u" "_s + woord.naam;
        // Both places in the pattern take the same name: FATH gives "_FATHBEGI Alles _FATHEND". No
        // %1 remains in the added text, so the later arg reaches only the function.
        for (const char* blok :
             {"FATH", "MOTH", "RELA", "CHIL", "FACT", "PHOT", "MAT", "WITN", "BIRW", "BAPW", "DERW", "BURW", "ANNO"})
            uit += u"\n_%1BEGI Alles _%1END"_s.arg(QLatin1StringView(blok));
        uit +=
            u"\n_RELABEGI _MARWBEGI Alles _MARWEND _RERWBEGI Alles _RERWEND _CHILBEGI Alles _CHILEND _RELAEND _SETEND"_s;
        draai(uit.arg(woorden));
        EXPECT_EQ(status(), rsKlaar) << log.toStdString();
        return log;
    }
    // The names and contents of all files that the template makes.
    QString rapport(const QString& sjabloon, const QString& map = {})
    {
        // The hook refers to a parameter of this method and has to be emptied before the return;
        // otherwise a later run would use a name that is gone.
        vooraf = [&](RapportLoop& nieuw) { nieuw.rapportSjabloonnaam = sjabloon; };
        draai({});
        vooraf = {};
        EXPECT_EQ(status(), rsKlaar) << log.toStdString();
        QString uit = log;
        for (QDirIterator i(map.isEmpty() ? loop->rapportUitvoermap : map, QDir::Files, QDirIterator::Subdirectories);
             i.hasNext();) {
            // The path is checked along with the contents, because a file can be named after a
            // person.
            const QString pad = i.next();
            uit += pad + u'\n' + QString::fromUtf8(Bestandssysteem::inhoudVanBestand(pad));
        }
        return uit;
    }
    void gaDoorSjablonen()
    {
        privacy = pfsToepassen;
        for (const std::uint32_t id : {dode, open}) {
            start = id;
            keur(u"sjabloonwoorden"_s, alleWoorden());
            for (QDirIterator i(NsKwistelFolder::geefSjablonenFolder(), {u"*.ksj"_s}, QDir::Files,
                                QDirIterator::Subdirectories);
                 i.hasNext();) {
                const QString pad = i.next();
                keur(pad, rapport(pad));
            }
        }
        Wizardkeuzes keuzes;
        keuzes.naam = u"Website"_s;
        keuzes.map = NsKwistelFolder::geefWizardFolder();
        keuzes.achternaamindex = keuzes.letterindex = true;
        // The message has to be announced before the call that shows it. The description made
        // there is itself a template, which the next line runs, reading the result from the folder
        // in keuzes.
        meldingscript().verwacht(u"Rapportbeschrijving is klaar"_s);
        NsWizardRapport::genereerRapportbeschrijving(keuzes);
        keur(u"website"_s, rapport(NsWizardRapport::sjabloonpad(keuzes.naam), keuzes.map));
    }

    // The result is complete before the guard goes out of scope, and it is returned by value. What
    // is made from it afterwards has to do its own filtering.
    static auto inVenster(auto werk) // what the user had on the screen, without the filter
    {
        const Privacystatus::Wacht geheel(pfsNietToepassen);
        return werk();
    }

    static QByteArray splitsAf(const QString& pad)
    {
        EXPECT_TRUE(kopieerNaarNieuweStamboom(pad, {}));
        return Bestandssysteem::inhoudVanBestand(pad);
    }
    // Reads the bytes once as Latin-1 and twice as UTF-16, from byte 0 and from byte 1. The length
    // stays inside the shifted copy: of 10 bytes 9 remain, good for four characters, and 10 / 2 -
    // 1 is 4.
    static QString alsTekst(const QByteArray& stamboom)
    {
        QString teksten = QString::fromLatin1(stamboom);
        for (const int begin : {0, 1}) // they begin at odd places too
            teksten +=
                QString(reinterpret_cast<const QChar*>(stamboom.mid(begin).constData()), stamboom.size() / 2 - 1);
        return teksten;
    }

    // The lists that a user would have on the screen are gathered unfiltered on purpose, so that
    // each overview is tested on input that still holds everything.
    void gaAlleWegen()
    {
        const QString gedcom = testmap() + u"uit.ged"_s, tak = testmap() + u"tak.kwsb"_s;
        EXPECT_EQ(GedcomExport(*boom).exporteer(gedcom, Antwoord::ja), GedcomExport::geschreven);
        keur(u"GEDCOM"_s, QString::fromUtf8(Bestandssysteem::inhoudVanBestand(gedcom)));

        const std::vector<std::uint32_t> ids = boom->personenlijst.alleIds();
        std::vector<int> kolommen(Personenkolom::aantal);
        std::iota(kolommen.begin(), kolommen.end(), 0);
        keurOverzicht(u"personenlijst"_s, Personenkolom::overzichtHtml(*boom, u"Lijst"_s, ids, kolommen));
        keurOverzicht(u"kalender"_s,
                      Kalender::overzichtHtml(*boom, inVenster([&] { return Kalender::verzamel(*boom); })));
        keurOverzicht(u"groep"_s, NsGroepen::overzichtHtml(*boom, u"Groep"_s, ids));
        const auto lijn = inVenster([&] { return ClsVerwantschapsLijn(*boom, dode, jongen, 9, false); });
        keurOverzicht(u"verwantschap"_s, Verwantschapsoverzicht::totaal(*boom, lijn));
        std::vector<ClsControleRegel> bevindingen;
        for (const std::uint32_t id : ids)
            bevindingen.push_back({id, 0, 0, u"naam\r\nbevinding"_s});
        keurOverzicht(u"controle"_s, Overzichten::controlelijst(*boom, bevindingen));

        for (const Onderhoudssoort& soort : onderhoudssoorten()) {
            const Tekstonderhoud teksten(*boom, soort.lijst);
            const QString naam = QString::fromUtf16(soort.naam);
            const std::uint32_t aantal = teksten.lijst.aantal();
            keurOverzicht(naam + u" per persoon"_s, Overzichten::personenPerTekst(teksten, naam, 0, aantal));
            keurOverzicht(naam, Overzichten::tekstenlijst(teksten, naam, 0, aantal, true));
            // Walks through every text of the list, also those of the living, and asks for each
            // one which persons use it.
            for (std::uint32_t positie = 0; positie < aantal; ++positie) {
                std::uint32_t id = 0;
                teksten.lijst.geefTekstOpPositie(positie, &id);
                const ClsPersoonRegels regels = inVenster([&] { return teksten.vulResultaat(id); });
                const std::vector<ClsPersoonRegel> gevonden(regels.begin(), regels.end());
                keurOverzicht(naam + u" gevonden"_s, Overzichten::gevondenTeksten(teksten, naam, id, gevonden));
            }
        }
        if (!metNaam) // a service gets no names either
            for (const std::uint32_t id : {dode, dodeVrouw, open})
                keur(u"zoekdienst"_s, ClsMyHeritageMatchApi(*boom).verzoekJson(id));
        gaDoorSjablonen();
        Privacystatus::zet(pfsToepassen);

        const QByteArray bytes = splitsAf(tak);
        // A date is stored here as a number, so a search for "2013" would miss it. These are its
        // four bytes as they lie in memory.
        EXPECT_FALSE(bytes.contains(QByteArray(reinterpret_cast<const char*>(&geboren), sizeof geboren)));
        keur(u"afgesplitste stamboom"_s, alsTekst(bytes));
        // Also proves that alsTekst can find such a text at all; without this the check on the
        // filtered copy could pass by being blind.
        inVenster([&] { EXPECT_TRUE(alsTekst(splitsAf(tak)).contains(u"[*Geheimdeel*]"_s)); }); // for the user himself
    }
};
} // namespace

TEST_F(Uitgangen, NietsVanDeLevendenEnGeenGeheimGaatEruit)
{
    // Exactly one of the three settings is on in each round. In the last one the texts of the
    // living remain forbidden, since verboden looks only at metNaam.
    for (const int keuze : {0, 1, 2}) {
        SCOPED_TRACE(keuze);
        PreferencesPrivacy.PublishNothing = keuze == 0;
        PreferencesPrivacy.PublishName = metNaam = keuze == 1;
        PreferencesPrivacy.PublishText = keuze == 2;
        Privacystatus::zet(pfsToepassen);
        gaAlleWegen();
    }
}
