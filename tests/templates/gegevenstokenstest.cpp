/*
 * Fills a small family tree with known data and compares the text that template tokens produce
 * from it with the expected text. Volledig extends the bare family with events, relations, facts,
 * stored matches and real image files, so exports can be checked on disk as well. The other tests
 * cover photo conversion, a full disk, damaged note files and the privacy filter, where a hidden
 * person must give the same report as a person without data. Many expected values follow from the
 * order and the dates used while filling.
 */
#include "database/nsEigenschappen.h"
#include "dates/clsTijd.h"
#include "hulp/proefbestanden.h"
#include "hulp/sjabloonfamilie.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "storage/clsBestandMetAantekeningNoderecords.h"
#include "templates/sjabloonmappen.h"
#include "templates/sjabloontokens.h"
#include "templates/tokens/clsSjabloonMemo.h"
#include <QImage>

using namespace Qt::StringLiterals;

namespace
{
// Returns the number under which the text is kept. The records store that number instead of the
// text itself, so a tree has to be open before anything can be filled in.
std::uint32_t tekst(eKwistelbestand lijst, const QString& inhoud)
{
    return Database->tekstlijst(lijst).nieuweTekst(inhoud, true);
}

// The month is fixed at March, so datum(1, 1850) comes out in the reports as 01-03-1850.
std::uint32_t datum(int dag, int jaar)
{
    return ClsDatum(dag, 3, jaar).waarde();
}

// The family, with everything filled in for Jan and his marriage. The dates lie in the years from `jaar` on.
class Volledig : public Sjabloonfamilie
{
public:
    // All dates move along with the year: with 1850 Jan dies in 1890, with 1980 in 2020, which the
    // privacy test needs. The media come last because one of them refers to a fact that vulFeiten
    // creates.
    explicit Volledig(int jaar = 1850)
    {
        NsEigenschappen::Waarden mappen;
        mappen.Files = media;
        NsEigenschappen::vervang(mappen);
        vulPersoon(jaar);
        vulGebeurtenissen(jaar);
        vulRelatie(jaar);
        vulFeiten(jaar);
        vulMatch(jaar);
        medium("oud/Foto Een.PNG", mtFoto, tkPERS);
        // Apart from folder, capitals and slash this is the same name as the first photo. Both
        // would be exported as foto_een.png, so the second one has to become foto_een_2.png. The
        // number in beroep is known only after vulFeiten; before that it is still 0.
        medium("nieuw\\foto een.png", mtOnbepaald, tkFACT, beroep);
        medium("a b.bmp", mtFoto, tkMARR, huwelijk);
        medium("Akte.doc", mtOverig, tkBIRT);
        // Not meant for publication: the ordinary counts leave it out, giving 3 photos and 4 media
        // items, and _PHOTNOPUB counts just this one.
        medium("prive.jpg", mtFoto, tkPERS, 0, false);
    }

    const QString media = testmap() + "media/";
    Id beroep = 0;

private:
    void vulPersoon(int jaar)
    {
        wijzig(jan, [&](ClsPersoon& p) {
            p.tussenvoegselSet(tekst(kbTussenvoegsel, "de"));
            p.voornaamSet(tekst(kbVoornaam, "Johannes"));
            p.roepnaamSet(tekst(kbVoornaam, "Jan"));
            p.codeSet(tekst(kbCode, "K7"));
            p.geboortedatumSet(datum(1, jaar));
            p.doopdatumSet(datum(2, jaar));
            p.overlijdensdatumSet(datum(3, jaar + 40));
            p.begrafenisdatumSet(datum(4, jaar + 40));
            p.geboorteplaatsSet(tekst(kbPlaats, "Assen"));
            p.doopplaatsSet(tekst(kbPlaats, "Beilen"));
            p.overlijdensplaatsSet(tekst(kbPlaats, "Cuijk"));
            p.begrafenisplaatsSet(tekst(kbPlaats, "Delft"));
            // The part between [* and *] is secret and names a file of its own. Hiding the text
            // must therefore also keep that file out of the export.
            p.notitieSet(tekst(kbNotitie, R"(open "$MATERIAAL\Akte.doc"[* "$MATERIAAL\prive.jpg"*])"));
            p.geboortenotitieSet(tekst(kbNotitie, "vroeg"));
            p.overlijdensnotitieSet(tekst(kbNotitie, "laat"));
            p.toestemmingsnotitieSet(tekst(kbNotitie, "gevraagd"));
            p.uitzoekenVariabele2CategorieSet(tekst(kbUitzoeken, "archief"));
            p.overledenSet(1);
            // Zero is a real choice here: _CREM and _BURITYPE both give 1 for Jan, while his
            // father, for whom nothing was filled in, gives 0 for _BURITYPE and nothing for _BURI.
            p.begrafenistypeSet(0);
            p.nietControlerenSet(1);
            p.onlineGezochtSet(1);
        });
        boom->achternamen.zetSorteerId(tekst(kbAchternaam, "Vries"), tekst(kbAchternaam, "Fries"), true);
    }
    void vulGebeurtenissen(int jaar)
    {
        ClsGeboorteRecord g(jan);
        g.aangiftedatum = datum(5, jaar);
        g.gewicht = 3500;
        g.lengte = 51;
        g.tijd = ClsTijd::vanKlok(QTime(7, 30));
        g.bronAangifte = tekst(kbBron, "b1");
        g.bronGeboorte = tekst(kbBron, "b2");
        g.bronDoop = tekst(kbBron, "b3");
        boom->voegGeboorteToe(g);
        ClsOverlijdenRecord o(jan);
        o.aangiftedatum = datum(6, jaar + 40);
        o.tijd = ClsTijd::vanKlok(QTime(23, 5));
        o.oorzaak = tekst(kbOorzaakOverlijden, "griep");
        o.bronAangifte = tekst(kbBron, "b4");
        o.bronOverlijden = tekst(kbBron, "b5");
        o.bronBegrafenis = tekst(kbBron, "b6");
        boom->voegOverlijdenToe(o);
        // The first person is the one the event belongs to, the second is the witness. The church
        // variant of a birth link counts as a baptism and that of a death link as a burial, so
        // _BAPWAMOU gives 1 and Kees appears under _BURW, while _DERW stays empty.
        boom->voegKoppelingToe({jan, piet, ktGetuigeGeboorte, 0, gtBurgerlijk});
        boom->voegKoppelingToe({jan, piet, ktGetuigeGeboorte, 0, gtKerkelijk});
        boom->voegKoppelingToe({jan, kees, ktGetuigeOverlijden, 0, gtKerkelijk, bhTwijfelachtig});
        // The reverse direction: here Jan is the witness of Piet, so this link may not turn up
        // among the witnesses of Jan's own death.
        boom->voegKoppelingToe({piet, jan, ktGetuigeOverlijden, 0, gtBurgerlijk});
    }
    void vulRelatie(int jaar)
    {
        ClsRelatieRecord r(huwelijk);
        // The existing record is read first, so that writing it back keeps the fields that are not
        // set here, such as those that tie the partners together.
        boom->leesRelatieRecord(r);
        r.ondertrouwDatum = datum(7, jaar + 25);
        r.burgerlijkDatum = datum(8, jaar + 25);
        r.kerkelijkDatum = datum(9, jaar + 25);
        r.scheidingDatum = datum(10, jaar + 30);
        r.ondertrouwPlaats = tekst(kbPlaats, "Epe");
        r.burgerlijkPlaats = tekst(kbPlaats, "Goes");
        r.kerkelijkPlaats = tekst(kbPlaats, "Hoorn");
        r.scheidingPlaats = tekst(kbPlaats, "Joure");
        r.ondertrouwBron = tekst(kbBron, "r1");
        r.burgerlijkBron = tekst(kbBron, "r2");
        r.kerkelijkBron = tekst(kbBron, "r3");
        r.scheidingBron = tekst(kbBron, "r4");
        r.scheidingReden = tekst(kbRedenScheiding, "ruzie");
        r.notitie = tekst(kbNotitie, "feest");
        r.scheidingstypeSet(2);
        boom->schrijfRelatie(r, false);
        ClsRelatieRecord later(samen);
        boom->leesRelatieRecord(later);
        later.burgerlijkDatum = ClsDatum(2, 6, jaar + 38).waarde();
        boom->schrijfRelatie(later, false);
        // Each witness of the marriage is linked once for either partner, which gives six links.
        // Inside the relation block a witness must still appear once, as the test of the witnesses
        // shows.
        for (const Id partner : {jan, els}) {
            boom->voegKoppelingToe({partner, piet, ktGetuigeHuwelijk, huwelijk, gtBurgerlijk});
            boom->voegKoppelingToe({partner, ans, ktGetuigeHuwelijk, huwelijk, gtKerkelijk});
            boom->voegKoppelingToe({partner, mia, ktGetuigePartnerschap, huwelijk, gtBurgerlijk});
        }
    }
    void vulFeiten(int jaar)
    {
        // The facts are added as address, work and title, but they start in 1870, 1868 and 1885.
        // The reports number them by starting date, so work becomes 1, address 2 and title 3.
        ClsFeitRecord adres, werk, titel;
        adres.soort = fsAdres;
        adres.begindatum = datum(11, jaar + 20);
        adres.einddatum = datum(12, jaar + 30);
        adres.waarde = tekst(kbStraat, "Dijk");
        adres.plaats = tekst(kbPlaats, "Kampen");
        adres.land = tekst(kbLand, "Holland");
        adres.postcodeSet("12[*AB*]");
        werk.soort = fsBeroep;
        werk.begindatum = datum(13, jaar + 18);
        werk.beroep = tekst(kbBeroep, "smid");
        werk.bron = tekst(kbBron, "f1");
        werk.notitie = tekst(kbNotitie, "heet");
        titel.soort = fsTitel;
        titel.begindatum = datum(14, jaar + 35);
        titel.waarde = tekst(kbTitel, "ir");
        // The loop goes over pointers, so the records themselves are handed over and not copies;
        // the number of the work is read from that same record right after it.
        for (ClsFeitRecord* feit : {&adres, &werk, &titel})
            boom->voegFeitToe(jan, itemPersoon, *feit, false);
        beroep = werk.id;
    }
    void vulMatch(int jaar)
    {
        ClsMyHeritageMatchRecord match;
        match.persoonId = jan;
        match.dienst = 1;
        match.wijzigingsdatum = datum(15, jaar);
        match.urlPrefixId = tekst(kbMyHeritageMatchUrlPrefix, "https://example.org/?id=");
        qstrcpy(match.verzoekId, "abc");
        match.aantalMatches = 7;
        match.smartOnbevestigd = 1;
        match.smartBevestigd = 2;
        match.recordOnbevestigd = 4;
        // The shifts put the two values in separate bits, 320 and 16, together 336. The 10 comes
        // back in _MHMINC and as the minimal confidence in the web address.
        match.instellingen = 10 << 5 | 4 << 2;
        boom->matches.voegNieuwRecordToeAanHetEindeVanHetDatabestand(match, true);
        boom->matchIndex.voegIndexRecordToe({jan, 1, 0}, ClsDatabase::vergelijkMatchSleutel);
        // Counts along with the records as they are added, since an index entry refers to its
        // record by position. Adding in another order without adapting this number would point the
        // index at the wrong record.
        std::uint32_t nummer = 0;
        for (const ClsMyHeritageValueAddRecord& gegeven :
             {ClsMyHeritageValueAddRecord{jan, 1, 1, 1, 0}, {jan, 1, 2, 3, 0}, {jan, 1, 2, 17, 1}, {jan, 1, 0, 8, 0}}) {
            boom->valueAdds.voegNieuwRecordToeAanHetEindeVanHetDatabestand(gegeven, true);
            boom->valueAddIndex.voegIndexRecordToe({jan, 1, gegeven.matchType, nummer++},
                                                   ClsDatabase::vergelijkValueAddSleutel);
        }
    }
    void medium(QString pad, eMateriaaltype type, int gebeurtenis, Id gebeurtenisId = 0, bool publiek = true)
    {
        ClsMateriaalRecord item(tekst(kbMateriaalTekst, pad));
        item.pad = item.id;
        item.type = type;
        ClsMateriaalJoinRecord koppeling;
        // Read before the item is added, so the first one gets 0. The title and the image width
        // below derive from it: the second photo becomes titel1 with a width of 31, and the tests
        // recognise a picture by that.
        koppeling.Volgorde = boom->materiaal.aantalRecords();
        koppeling.omschrijving = tekst(kbMateriaalTekst, "titel" + QString::number(koppeling.Volgorde));
        koppeling.publiceren = publiek;
        koppeling.MateriaalGebeurtenis = std::uint32_t(gebeurtenis);
        koppeling.GebeurtenisId = gebeurtenisId;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);

        // The record above keeps the path as it was written, backslashes included. Only the place
        // on disk is converted, because a backslash is no folder separator on every platform.
        pad = media + pad.replace(u'\\', u'/');
        QDir().mkpath(QFileInfo(pad).path());
        QImage beeld(30 + int(koppeling.Volgorde), 20, QImage::Format_RGB32);
        beeld.fill(Qt::red);
        // Qt normally picks the image format from the extension, which does not work for .doc, so
        // there PNG is named explicitly.
        ASSERT_TRUE(beeld.save(pad, type == mtOverig ? "PNG" : nullptr));
    }
};
} // namespace

TEST(Gegevenstokens, PersoonEnGebeurtenissen)
{
    Volledig familie;
    // Each pair holds a template and its expected text. The age is 40 because Jan is born on 1
    // March 1850 and dies on 3 March 1890.
    familie.controleer({
        {"_NAMEFIRS/_NAMENICK/_NAME/_NAMEPREF/_SURN/_NAMESORT/_CODE/_AGE", "Johannes/Jan/Jan/de/Vries/Fries/K7/40"},
        {"_CHILBEGI _NAMENICK|_NAMEFIRS _SEX _SEX(\"m;v;o\")/_MALE/_FEMA/_SEXUN;_CHILEND",
         " Kees M m/1//; Lot V v//1/; Tom ? o///1;"},
        {"_BIRTDATE _BIRTTIME _BIRTPLAC _BIRTNOTE _BIRTWEIG _BIRTLENG _BIRRDATE _BIRRSOUR _BIRTSOUR",
         "01-03-1850 07:30 Assen vroeg 3500 51 05-03-1850 b1 b2"},
        {"_BAPT _BAPTDATE _BAPTPLAC _BAPTSOUR", "1 02-03-1850 Beilen b3"},
        {"_DEAT _DEATDATE _DEATTIME _DEATPLAC _DEATNOTE _DEATCAUS _DEARDATE _DEARSOUR _DEATSOUR",
         "1 03-03-1890 23:05 Cuijk laat griep 06-03-1890 b4 b5"},
        {"_CREM/_BURI/_BURITYPE _CREMDATE _BURIPLAC _CREMSOUR", "1//1 04-03-1890 Delft b6"},
        {"_FATHBEGI<_BURI/_BURITYPE/_BIRTWEIG/_INQU>_FATHEND", "<//0/>"},
        {"_INQU _INQUVAR2CAT _EXCLVERI/_STIL/_PERMNOTE _PERMNOTE?_BEGI ja _ELSE nee _END",
         "1 archief 1//gevraagd  nee "},
        {R"(_PRIV _METAPRIVATE("levend","0")_PRIV/_FATHBEGI _PRIV _FATHEND)", " / 1 "},
        {"_BIRT", "<Waarschuwing: _BIRT is niet geïmplementeerd.>"},
    });
    familie.wijzig(familie.jan, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(1); });
    familie.controleer({{"_PRIV", "1"}});
}

TEST(Gegevenstokens, GeheimeTekstBlijftMetZijnBestandenThuis)
{
    Volledig familie;
    // Without permission both tokens leave out the secret part, but _NOTESECRET exports no file at
    // all, while _NOTE brings along the one file that is still mentioned.
    familie.controleer({{"_NOTESECRET", R"(open "\Akte.doc")"}});
    EXPECT_EQ(familie.bestanden().join(u' '), "");
    familie.controleer({{"_NOTE", R"(open "\Akte.doc")"}});
    EXPECT_EQ(familie.bestanden().join(u' '), "Akte.doc");

    // With permission _NOTESECRET keeps the marks around the secret part and _NOTE drops them. Now
    // the second file goes along too.
    PreferencesReportText.PublishSecretText = true;
    familie.controleer(
        {{"_NOTESECRET", R"(open "\Akte.doc"[* "\prive.jpg"*])"}, {"_NOTE", R"(open "\Akte.doc" "\prive.jpg")"}});
    EXPECT_EQ(familie.bestanden().join(u' '), "Akte.doc prive.jpg");
}

TEST(Gegevenstokens, FamilieEnRelaties)
{
    // The temporary family lives until the end of the whole statement, so its tree stays open
    // while all templates run.
    Volledig().controleer({
        {"_FATHBEGI<_NAME>_FATHEND/_MOTHBEGI<_NAME _MOTH>_MOTHEND/_CHILAMOU/_CHILAMOU(_ADOP)/_RELAAMOU(_MARR)/_RELA",
         "<Piet>/<Ans >/3/1/1/1"},
        {"_RELABEGI<_NAME _RELATYPE _RELASTAR _INRELA:_CHILBEGI _NAME/_CHILTYPE/_RELATYPE,_CHILEND>_RELAEND _INRELA",
         "<Els huwelijk 08-03-1875 1: Kees//, Lot//,><Mia samenleven 02-06-1888 1: Tom/1/,> "},
        {"_RELABEGI[?_RELATYPE=2?]?_BEGI _SWAPBEGI<_NAME _RELASTAR _AGE(_RELASTAR)>_SWAPEND _END-_RELAEND _RELASTAR",
         "- <Jan 02-06-1888 38> - "},
        {"_RELABEGI(_MARR)_MARL _MARLDATE _REREPLAC _MARLSOUR/_RELAPLAC _RELASOUR _RELANOTE/_MARC _CONTDATE _MARCPLAC "
         "_MARCSOUR/_DIV _RELADIV _CODIPLAC _DIVSOUR _OTDIREAS _DIVSPOK/_DIVREG _RELAEND",
         "1 07-03-1875 Epe r1/Goes r2 feest/1 09-03-1875 Hoorn r3/1 10-03-1880 Joure r4 ruzie /1 "},
        {"_RELABEGI(_TOGE)<_MARL/_DIV/_RELAPLAC/_TOGE>_RELAEND<_RELAPLAC/_RELATYPE>", "<///1></>"},
        {"_MARL", "<Fout: _MARL kan niet zelfstandig gebruikt worden.>"},
        {R"(_KINCODE("7","2")/_KINSDEGRCIVI("7","6")/_KINSDEGRCANO("7","6")/_KINSDEGRCIVI("1","4","geen"))",
         "4/2/1/geen"},
        {"_KINCODE(x,y)", "<Fout: Variabele 'x' onbekend.>"},
    });
}

TEST(Gegevenstokens, Getuigen)
{
    Volledig familie;
    // Piet is the witness in four links, two for the birth and baptism of Jan and one for each
    // partner of the marriage, hence the 4 of _WITNAMOU. The doubtful link of Kees picks the third
    // text of _QUAY.
    familie.controleer({
        {"_BIRWBEGI<_NAME>_BIRWEND/_BAPWAMOU/_DERW/_BURWBEGI<_NAME _QUAY(\"a;b;c\")>_BURWEND/_MARWAMOU",
         "<Piet>/1//<Kees c>/"},
        {"_RELABEGI(_MARR)_MARWBEGI<_NAME _CIVI/_RELI/_MARL>_MARWEND _MARWAMOU(_RELI)_RELAEND",
         "<Piet 1//><Ans /1/> 1"},
        {"_RELABEGI _RERWBEGI<_NAME>_RERWEND/_RERWBEGI(_RELI)<_NAME>_RERWEND/_RERWAMOU;_RELAEND", " <Mia>//1; //;"},
        {"_FATHBEGI _WITNAMOU _WITNBEGI(_WITNBAPT)<_NAME _WITNTYPE _WITNBAPT>_WITNEND _FATHEND", " 4 <Jan 2 1> "},
        {"_SETDEF(s)_FATHBEGI[?_WITNBEGI(_WITNBAPT)_SETADD(s)_WITNEND?]_FATHEND<_SETEXP(s,1,_WITNBAPT)>", "<1>"},
        {"_CIVI", "<Fout: _CIVI kan alleen binnen een _MARWBEGI/END of _SETBEGI/END aangeroepen worden.>"},
    });
    EXPECT_EQ(familie.draai("_QUAY"), PreferencesReport.ReliabilityText[0].tekst());
}

TEST(Gegevenstokens, Feiten)
{
    Volledig().controleer({
        {"_FACTBEGI(_OCCU)_FACTOCCU;_FACTEND", "smid;"},
        {"_FACTAMOU/_FACT(_RELI)/_FACTBEGI<_NUMB _OCCU/_RELI/_FACTTITL/_FACTSTRE/_LAST>_FACTEND",
         "3//<1 1////><2 ///Dijk/><3 //ir//1>"},
        {"_FACTBEGI(_ADDR)_FACTSTAR _FACTSTOP _FACTZIP _FACTCITY _FACTCOUN _FACTEND",
         "11-03-1870 12-03-1880 12 Kampen Holland "},
        {"_FACTBEGI _FACTSOUR _FACTNOTE _BRK _FACTEND<_FACTSOUR _ADDR>", " f1 heet < >"},
    });
}

TEST(Gegevenstokens, Media)
{
    Volledig familie;
    familie.controleer({
        {"_PHOTAMOU/_MATAMOU/_PHOTAMOU(_PHOTNOPUB)/_MATAMOU(_BIRT)/_PHOTAMOU(_MARR)", "3/4/1/1/"},
        {"_PHOTTITL _PHOTNOCY _PHOTWIDT _MATASISNOCY _FATHBEGI<_PHOT>_FATHEND",
         "titel0 foto_een.png -1 Foto Een.PNG <>"},
        {"_FACTBEGI<_PHOTBEGI(_FACT)_PHOTTITL _PHOTEND>_FACTEND", "<titel1 ><><>"},
        {"_RELABEGI<_SWAPBEGI _PHOTBEGI(_MARR)_PHOTNOCY _PHOT _PHOTEND _SWAPEND>_RELAEND", "< a_b.bmp a_b.bmp  ><  >"},
        {"_MATBEGI(_BIRT)<_PHOT>_MATEND", "<>"},
    });
    // Asking for counts, titles and names copies nothing; a file goes to the output folder only
    // when a token such as _MAT or _PHOT really delivers it.
    EXPECT_EQ(familie.bestanden().join(u' '), "");
    EXPECT_EQ(familie.draai("_PHOTFOLDER"), familie.media + "oud/");

    // The width is -1 until _MAT has exported the picture and is known after that. The document
    // keeps -1 for both sizes, and the bitmap arrives as a JPEG.
    familie.controleer(
        {{"_MATBEGI<_PHOTWIDT _MAT _PHOTWIDT _PHOTHEIG>_MATEND _PHOT",
          "<-1 foto_een.png 30 20><-1 foto_een_2.png 31 20><-1 a_b.jpg 32 20><-1 akte.doc -1 -1> foto_een.png"}});
    EXPECT_EQ(familie.bestanden().join(u' '), "a_b.jpg akte.doc foto_een.png foto_een_2.png");
    EXPECT_EQ(QImage(familie.loop->rapportUitvoermap + "foto_een_2.png").width(), 31);
    EXPECT_EQ(QImage(familie.loop->rapportUitvoermap + "a_b.jpg", "JPEG").width(), 32);
    // The limits are 15 by 15 and the photo is 30 by 20, so it is halved to 15 by 10. Before the
    // export the height token can give no more than the limit itself, which explains the first 15.
    PreferencesReportText.ImageWidth = PreferencesReportText.ImageHeight = 15;
    EXPECT_EQ(familie.draai("_PHOTBEGI _PREFPHOTHEIG _PHOT _PREFPHOTWIDT _PREFPHOTHEIG _BRK _PHOTEND").trimmed(),
              "15 foto_een.png 15 10");

    // Puts a file under the wanted name in the output folder, which is known only through the
    // loop. The export has to move to another name and leave this content untouched.
    familie.vooraf = [](RapportLoop& loop) {
        Bestandssysteem::vervangBestand(loop.rapportUitvoermap + "foto_een.png", QByteArray("van eerder"));
    };
    familie.controleer({{"_PHOT", "foto_een_2.png"}}); // of another run, and perhaps of somebody else
    EXPECT_EQ(familie.bestand("foto_een.png"), "van eerder");
}

// Whoever gets the report has only a browser.
TEST(Gegevenstokens, EenFotoDieGeenBrowserToontGaatMeeAlsJpeg)
{
    const QString map = testmap() + "fotos/", uit = testmap() + "uit/";
    ASSERT_TRUE(QDir().mkpath(map) && QDir().mkpath(uit));
    QImage foto(8, 6, QImage::Format_RGB32);
    foto.fill(Qt::red);
    // Nobody writes a TGA here. Its first bytes are those of an icon too.
    schrijfProefbestand(map + "drie.tga", QByteArray::fromHex("000002000000000000000000080006001800") +
                                              QByteArray(8 * 6 * 3 + 8, '\0') + QByteArray("TRUEVISION-XFILE.", 18));
    Exportbestanden bestanden;
    for (const auto& [naam, verwacht] :
         {std::pair{"een.ppm", "een.jpg"}, std::pair{"twee.png", "twee.png"}, std::pair{"drie.tga", "drie.jpg"}}) {
        // The TGA has already been written by hand and is skipped; Qt writes the other two in the
        // format that goes with their extension.
        ASSERT_TRUE(QFile::exists(map + naam) || foto.save(map + naam));
        ClsSjabloonMemo medium(map + naam, {});
        EXPECT_EQ(medium.exporteer(false, uit, bestanden, {map}), QString());
        EXPECT_EQ(medium.uitvoernaam(), verwacht);
        EXPECT_EQ(QImage(uit + verwacht).size(), foto.size());
    }
}

// The family would get a site without its pictures. One that is missing at home is no news.
TEST(Gegevenstokens, EenVolleSchijfWeigertMedia)
{
    Volledig familie;
    const auto geweigerd = [&] {
        // The disk counts as full only as long as this object exists, so the report has to run
        // completely within the lambda.
        const VollopendeSchijf schijf(0);
        return familie.draai("_MATBEGI _MAT _MATEND _NOTE").count("(de schijf is vol)");
    };
    // Four media items may be published, and the note brings along its own document, which
    // together makes five refused copies.
    EXPECT_EQ(geweigerd(), 5) << familie.log.toStdString();
    EXPECT_NE(familie.status(), rsKlaar);
    // Without sources there is nothing to copy and so nothing to refuse: the run has to end as
    // finished, even though the disk is still full.
    QDir(familie.media).removeRecursively();
    EXPECT_EQ(geweigerd(), 0) << familie.log.toStdString();
    EXPECT_EQ(familie.status(), rsKlaar);
}

TEST(Gegevenstokens, Aantekeningen)
{
    Sjabloonfamilie familie;
    const char* const sjabloon =
        "_ANNOAMOU:_ANNOBEGI<_ANNONAME _ANNONOTE/_LAST/_ANNOBEGI _ANNONAME/_AMOU _ANNOEND>_ANNOEND";
    familie.controleer({{sjabloon, ":"}});
    // The last number is the depth in the tree. A and B are at the top, so the count is 2; A1 and
    // A2 are listed under A, and A11 lies one level too deep for the inner block of the template.
    Aantekeningenboom notities = {
        {"A", tekst(kbAantekening, "tekst"), 0}, {"A1", 0, 1}, {"A11", 0, 2}, {"A2", 0, 1}, {"B", 0, 0}};
    ClsBestandMetAantekeningNoderecords& bestand = familie.boom->aantekeningNodes;
    bestand.boomweergave = &notities;
    bestand.schrijfBoom();
    // The file object belongs to the family, which outlives the local tree, so the pointer has to
    // be cleared once the tree has been written.
    bestand.boomweergave = nullptr;
    familie.controleer({{sjabloon, "2:<A tekst// A1/2  A2/2 ><B /1/>"}});

    // The file says that it has no notes, and one follows.
    Bestandssysteem::vervangBestand(bestand.bestandspad,
                                    QByteArray::fromHex("00000000 02000000 4100 00000000 00000000 00"));
    familie.controleer({{sjabloon, ":"}});

    // One note whose name claims four gigabytes.
    Bestandssysteem::vervangBestand(bestand.bestandspad, QByteArray::fromHex("01000000 f0ffffff 4100"));
    familie.controleer({{sjabloon, ":"}});
}

TEST(Gegevenstokens, OpgeslagenMatches)
{
    Volledig familie;
    // The totals follow from the separate counts: 1 and 4 unconfirmed make 5, the smart matches 1
    // and 2 make 3, and the record matches stay at 4. Zero rejected matches gives an empty text.
    familie.controleer({
        {"_MHSRCH/_MHALL/_MHALLP/_MHALLC/_MHALLR/_MHSMRT/_MHRCRD/_MHMINC/_MHCALLDATE", "1/7/5/2//3/4/10/15-03-1850"},
        {"_MHVLADTEXT", "Nieuw: Vader, Geboortedatum. Aanvulling: Kind. "},
        {"_MHRSLT",
         "https://example.org/?id=abc&lang=NL&match_type=all&match_status=pending&minimal_match_confidence=10"},
        {"_FATHBEGI<_MHSRCH _MHALL _MHRSLT>_FATHEND", "<  >"},
    });
    familie.wijzig(familie.jan, [](ClsPersoon& p) { p.onlineFoutSet(1); });
    familie.controleer({{"_MHVLADTEXT", "Door een fout kon er geen overeenkomst gevonden worden."}});
}

// Every token that gives a value runs over a hidden person, in every block that starts from him. The outcome must be
// that of a person of whom the tree holds nothing else than the filter lets through.
TEST(Gegevenstokens, GeenTokenToontWatHetPrivacyfilterVerbergt)
{
    QString waarden;
    for (const ClsSjabloonIdentifier& token : ClsSjabloonTokens::tabel()) {
        // Leaves out tokens whose value comes from settings, the clock or the file system, since
        // those would differ between runs without anything of the person leaking out.
        static const QRegularExpression vanDeOmgeving("^_(PREF|CURR|DBAS|WWW|FILE|MATPATH|LINK|CALLTYPE)");
        // The range check relies on the order of the token types. Tokens that require parameters
        // are skipped, because they are called here by their bare name.
        if (token.type >= ttString && token.type <= ttTijd && !token.heeft(tvParametersNodig) &&
            !token.naam.contains(vanDeOmgeving))
            waarden += token.naam.mid(1) + u'=' + token.naam + ";\n";
    }
    QString blokken =
        "Alles;_AGE(_CURRDATE);_SETEXP(s,1,_BIRTDATE);_SETDEF(d)_SETADD(d,x,_BIRTDATE)_SETEXP(d,1,_SETDATE)";
    for (const char* blok : {"FACT", "PHOT", "MAT", "WITN", "BIRW", "BAPW", "DERW", "BURW"})
        blokken += u"_%1BEGI %1 Alles _%1END "_s.arg(blok);
    blokken += "_RELABEGI _SWAPBEGI Alles _SWAPEND _MARWBEGI MARW _MARWEND _RERWBEGI RERW _RERWEND _RELAEND";
    // All values are put in one function that the blocks call by name, so the same tokens are
    // evaluated again in every context, such as a fact, a photo or a witness.
    const QString sjabloon =
        "_FUNCBEGI(Alles)" + waarden + "_FUNCEND _SETDEF(s)_SETFILL(s,1)_SETBEGI(s)" + blokken + " _SETEND";

    PreferencesPrivacy.YearsAfterDeath = 50;
    const auto draai = [&](Sjabloonfamilie&& familie, int privacy) {
        // Both kinds of family get the same names and a date of death, so a difference in outcome
        // can come only from the other data. The full family keeps its own date, in 2020.
        familie.wijzig(familie.jan, [](ClsPersoon& p) {
            p.voornaamSet(tekst(kbVoornaam, "Johannes"));
            p.roepnaamSet(tekst(kbVoornaam, "Jan"));
            p.tussenvoegselSet(tekst(kbTussenvoegsel, "de"));
            p.overledenSet(1);
            if (!p.overlijdensdatumGet())
                p.overlijdensdatumSet(datum(20, 2025));
        });
        familie.boom->achternamen.zetSorteerId(tekst(kbAchternaam, "Vries"), tekst(kbAchternaam, "Fries"), true);
        familie.start = familie.els;
        familie.privacy = privacy;
        // Removes a relation number and the warnings, which may differ between the trees. A dot
        // does not match a line end, so the number of lines stays equal for the comparison below.
        static const QRegularExpression bijzaken("RELAINTE=\\d+|Waarschuwing - .*");
        QString log = familie.draai(sjabloon).remove(bijzaken);
        log += familie.bestanden().join(u' ');
        // The tree is closed before its file is removed, and each run brings its own family, so
        // nothing of one run is left for the next.
        familie.boom.sluit();
        QFile::remove(familie.boom.pad);
        return log;
    };
    // First a run without the filter, to prove that the template really reaches this data.
    // Otherwise an empty report would pass the checks below without showing anything.
    const QString open = draai(Volledig(1980), pfsNietToepassen);
    for (const char* gegeven : {"01-03-1980", "griep", "ruzie", "smid", "titel0", "example.org", "MARW", "Akte.doc"})
        ASSERT_TRUE(open.contains(gegeven)) << gegeven << open.left(2000).toStdString();

    // With the settings as they stand at this point, a hidden person contributes nothing at all,
    // not even labels.
    EXPECT_EQ(draai(Volledig(1980), pfsToepassen).trimmed(), "");
    PreferencesPrivacy.PublishNothing = false;
    // Name and text are released in turn and never together, so either setting is seen to open
    // only its own part.
    for (const bool metNaam : {true, false}) {
        PreferencesPrivacy.PublishName = metNaam;
        PreferencesPrivacy.PublishText = !metNaam;
        const QString verborgen = draai(Volledig(1980), pfsToepassen);
        // The bare family is the measure for each line. When it has fewer lines, value gives an
        // empty text instead of reading past the end, and the index printed on failure leads to
        // the line concerned.
        const QStringList regels = verborgen.split(u'\n'), kaal = draai(Sjabloonfamilie(), pfsToepassen).split(u'\n');
        for (qsizetype i = 0; i < regels.size(); ++i)
            ASSERT_EQ(regels[i], kaal.value(i)) << i;
        // A withheld surname is replaced by a fixed text, whereas the first name may not occur
        // anywhere in the report.
        EXPECT_TRUE(verborgen.contains(metNaam ? "\nSURN=Vries;" : "\nSURN=Niet publiceren;"));
        EXPECT_EQ(verborgen.contains("Johannes"), metNaam);
    }
}
