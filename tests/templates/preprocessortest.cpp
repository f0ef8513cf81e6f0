/*
 * Tests the check that goes through a template before it runs: nesting of blocks, functions, the
 * number and kind of parameters, and the libraries named by _USES. In the first two tests
 * controleer runs short templates and compares the bare messages of the check. The other tests
 * look at output, status or written files, so each sets up its own Sjabloonproef. The library
 * tests also write files into the folders that are searched.
 */
#include "hulp/sjabloonproef.h"
#include "settings/nsKwistelFolder.h"

using namespace Qt::StringLiterals;

namespace
{
struct Geval {
    const char* sjabloon;
    const char* meldingen; // divided by "|"; empty: the template is sound
};

// The _BRK keeps a sound template from doing anything, so that the log holds only the messages of the check.
void controleer(std::initializer_list<Geval> gevallen)
{
    Sjabloonproef proef;
    for (const Geval& geval : gevallen) {
        QString log = proef.draai(u"_BRK "_s + QString::fromUtf8(geval.sjabloon));
        // Each row is a single line, so file and line number are the same everywhere and can go.
        // "Fout - proef.ksj [1]: Verwacht _LOOPEND" becomes "Verwacht _LOOPEND". A message with
        // two spaces before "op regel" keeps one of them, which is why some expectations end in a
        // space.
        log.remove(u"Fout - proef.ksj [1]: "_s).remove(u" op regel 1 van proef.ksj"_s);
        // The closing line must be there exactly when the row expects messages; the comparison
        // tests whether that text is empty.
        EXPECT_EQ(log.contains(u"Afgebroken wegens fouten in het sjabloon\n"), *geval.meldingen != 0) << geval.sjabloon;
        // The last line end goes first, so that the bars stand between messages and not after
        // them. On an empty log chop does nothing.
        log.remove(u"Afgebroken wegens fouten in het sjabloon\n"_s).chop(1);
        EXPECT_EQ(log.replace(u'\n', u'|'), QString::fromUtf8(geval.meldingen)) << geval.sjabloon;
    }
}

// One mistake can bring several messages, and their order counts. Calls are checked against a
// definition that comes later, as in the row where F(1) precedes a function with two parameters.
// The content of a [: :] parameter is checked as well, and defining a function twice with the same
// parameters is accepted.
TEST(Preprocessor, BlokkenTestsEnFuncties)
{
    controleer({
        {"_CHILBEGI _CHILBEGI _CHILEND _CHILEND", ""},
        {"_SETEND", "_SETEND matched niet met begintoken "},
        {"_FACTBEGI [& _FACTBEGI _FACTEND &] _FACTEND",
         "_FACTBEGI kan niet in een codeblok gedefinieerd worden|Verwacht &] in plaats van _FACTBEGI|"
         "Verwacht _FACTEND in plaats van _FACTBEGI"},
        {"_LOOPBEGI a", "Verwacht _LOOPEND"},
        {"_SEX?_BEGI a _ELSE b _END", ""},
        {"_SEX?_BEGI a _ELSE b _ELSE", "Verwacht _END in plaats van _ELSE"},
        {"_RECO(a) _RECOEND", "_RECOEND matched niet met begintoken "},
        {"_FACT?_SURN", " Geen _BEGI achter een test."},
        {"_SURN?_SURN [?_RETU?] _SEX!", ""},
        {"_RETU?_BEGI _END", "_RETU kan niet gevolgd worden door een test."},
        {"_SEX?_BEGI _END?", "_END kan niet gevolgd worden door een test."},
        {"_BIRTDATE([:_SEX(1):])", " De eerste parameter in _SEX ''  moet een string zijn."},
        {"F(1) _FUNCBEGI(F,a,b) _FUNCEND", "Functie F heeft 2 parameters nodig."},
        {"_FUNCBEGI(F,a) _FUNCEND F F(1) F(1,2)", "Functie F heeft 1 parameter nodig."},
        {"_FUNCBEGI(F,a) _FUNCEND _FUNCBEGI(F,a) _FUNCEND F(1)", ""},
        {"_FUNCBEGI _FUNCEND", " Functie zonder naam.|_FUNCBEGI: parameters ontbreken"},
        {"_FUNCBEGI(F)", "Verwacht _FUNCEND|Verwacht _FUNCEND"},
    });
}

// An empty second text means that the forms in that row are accepted together. Number and kind are
// judged separately, so _UNICODE(a,b) gives two messages. What is allowed can depend on the token
// and on the other parameters: _CIVI alone is refused in _FACT, accepted there with a second
// parameter, and accepted alone in _MARWBEGI.
TEST(Preprocessor, AantalEnSoortVanParameters)
{
    controleer({
        {"_SEX(a,b)", "_SEX 'a'  heeft minimaal  en maximaal één parameters nodig."},
        {"_FILECOPY(a)", "_FILECOPY 'a'  heeft twee parameters nodig."},
        {"_UNICODE(a,b)",
         "_UNICODE 'a'  heeft één parameter nodig.| De eerste parameter in _UNICODE 'a'  moet een nummer zijn."},
        {"_UNICODE", "_UNICODE: parameters ontbreken|_UNICODE heeft één parameter nodig."},
        {"_BIRTDATE(_Y)", " De eerste parameter in _BIRTDATE '_Y'  moet een string zijn."},
        {"_BIRTDATE([:_DIFFDATE(_SURN):])", " De eerste parameter in _DIFFDATE '_SURN'  moet van het type datum zijn."},
        {"_SETADD(s,1,_BIRTDATE) _SETORDE(s,a,_BIRTDATE) _SETSORT(s,_SURN,1,_NAME,0,_SEX,1)", ""},
        {"_DIALADD(d,a,b,1) _PROGRESS(200) _BIRTDATE([:_Y:])", ""},
        {"_CALLTYPE _RETU(5) _KINCODE(1,2) _KINSDEGRCIVI(a,2,b) _FORMITEM(f,1,1,1,a)", ""},
        {"_MATAMOU(_BAPT,_DEAT) _MATAMOU(_MATNOPUB,_BAPT,_DEAT,a)", ""},
        {"_MATAMOU(_SEX)", "Ongeldige parameter _SEX in _MATAMOU."},
        {"_PROGRESS(_SEX)", " De eerste parameter in _PROGRESS '_SEX'  moet een string zijn."},
        {"_SETORDE(s,a,_SURN)", " De derde parameter in _SETORDE 's'  moet een string zijn."},
        {"_KINCODE(a,_SEX)", " De tweede parameter in _KINCODE 'a'  moet een string zijn."},
        {"_FACT(_OCCU) _FACT(_CIVI,a) _MARWBEGI(_CIVI)_MARWEND _CHILTYPE(a)", ""},
        {"_FACT(_CIVI)", "Ongeldige parameter _CIVI in _FACT."},
        {"_FACT(1)", "_FACT: de parameter moet een token of een string zijn."},
        {"_FACT(a,b)", "_FACT: de eerste parameter moet een token zijn en de tweede parameter een string."},
        {"_FACT(a,b,c)", "_FACT gebruikt maximaal twee parameters."},
        {"_FACTBEGI(_CIVI)_FACTEND", "Ongeldige parameter _CIVI in _FACTBEGI."},
        {"_RELABEGI(a)_RELAEND", "_RELABEGI gebruikt een token als parameter."},
        {"_CHILBEGI(a)_CHILEND", "_CHILBEGI gebruikt een token-parameter."},
        {"_PARETYPE(1)", "_PARETYPE gebruikt een string of token als parameter."},
        {"_DIALDEF(d,_DIALMEMO)", "Ongeldige parameter _DIALMEMO in _DIALDEF."},
        {"_DIALDEF(d,_DIALEDIT,a,b,_SEX)", "De vijfde parameter van _DIALDEF moet een nummer zijn."},
        {"_SETDEF(s,_SEX)", "De tweede parameter van _SETDEF 's' moet _SETDUPL zijn."},
        {"_SETDEF(s,_SETDUPL,a,_SEX)", "De 4e parameter van _SETDEF 's' moet een string of getal zijn."},
        {"_SURN._FILL(a,b)", "_FILL: de tweede parameter moet een nummer zijn."},
        {"_PHOTAMOU(_PHOTNOPUB,_BAPT,a) _MATBEGI(_MATNOPUB,_DEAT)_MATEND", ""},
        {"_PHOTAMOU(_BAPT,_PHOTNOPUB)", "_PHOTNOPUB moet de eerste parameter zijn in _PHOTAMOU."},
        {"_PHOTAMOU(_BAPT,a,b)", "Ongeldige parameters in _PHOTAMOU."},
        {"_MATBEGI(_BAPT,_MARR)_MATEND", "Ongeldige parameter _BAPT in _MATBEGI."},
        {"_PHOTBEGI(_MATNOPUB)_PHOTEND", "_MATNOPUB kan niet in _PHOTBEGI gebruikt worden."},
        {"_PHOTBEGI(_SEX)_PHOTEND", "_SEX is geen geldige parameter in _PHOTBEGI."},
        {"_USES", "_USES heeft minimaal één parameter nodig|_USES: parameters ontbreken"},
        {"_USES(a,b,c)", "_USES heeft minimaal één en maximaal twee parameters nodig"},
    });
}

TEST(Preprocessor, RuimereVormenGevenHunWaarde)
{
    Sjabloonproef proef;
    proef.start = proef.boom.persoon(u"Jan"_s, u"Berg"_s);
    EXPECT_EQ(proef.draai(u"_FUNCBEGI(F)_RETU(5)_FUNCEND;F;_BIRTDATE([:_CALLTYPE:])"_s), u";5;1"_s);
    // The argument "_FUNCEND" must arrive as text and not end the function. F writes <_FUNCEND>, G
    // adds "x;" and F closes with its own semicolon, which gives "<_FUNCEND>x;;".
    EXPECT_EQ(proef.draai(uR"(F("_FUNCEND")_FUNCBEGI(G)x;_FUNCEND[&&]_FUNCBEGI(F,a)<a>G;_FUNCEND)"_s),
              u"<_FUNCEND>x;;"_s);
    // Both places for a person get the same number, so the relation is that of someone to himself
    // and gives the text "zelf".
    EXPECT_EQ(proef.draai(uR"(_MATAMOU(_MATNOPUB,_BAPT,_DEAT,"geen") _KINSDEGRCIVI(%1,%1,"zelf"))"_s.arg(proef.start)),
              u"geen zelf"_s);
}

TEST(Preprocessor, OudeTokensGevenEenWaarschuwingMaarHetSjabloonLoopt)
{
    Sjabloonproef proef;
    // The warning appears in spite of _WARNOFF on the line before it, and the rest of the template
    // still runs.
    EXPECT_EQ(proef.draai(u"_WARNOFF\n_METAINFO a"_s),
              u"Waarschuwing - proef.ksj [2]: _METAINFO is verouderd en wordt niet meer verwerkt.\n a"_s);
    EXPECT_EQ(proef.status(), rsKlaar);
}

TEST(Preprocessor, EenFoutSjabloonDoetNietsEnNoemtBestandEnRegel)
{
    Sjabloonproef proef;
    proef.schrijf(u"lib.ksjl"_s, u"\n\n_FILL(a) b"_s);
    EXPECT_EQ(proef.draai(u"_USES(lib)_WRITBEGI a _WRITEND"_s),
              u"Fout - lib.ksjl [3]: _FILL heeft twee parameters nodig.\nAfgebroken wegens fouten in het sjabloon\n"_s);
    EXPECT_EQ(proef.status(), rsSjabloonfouten);
    // The _WRITBEGI would have produced a file if any part of the template had run.
    EXPECT_EQ(proef.bestanden(), QStringList());
    // Each opening is repeated a hundred thousand times without an end. The depth limit must turn
    // this into a message before the nesting uses up the call stack.
    for (const QString& begin : {u"[&"_s, u"_FUNCBEGI(F)"_s, u"_USES([:"_s}) {
        EXPECT_TRUE(proef.draai(begin.repeated(100000)).contains(u"te diep genest"));
        EXPECT_EQ(proef.status(), rsSjabloonfouten);
    }
}

TEST(Preprocessor, ZoektBibliothekenInVasteVolgorde)
{
    Sjabloonproef proef;
    // Writes a library in which Wie returns the given word, so the output tells which file was
    // found. The path is made relative because schrijf starts from the template folder. The [&&]
    // keeps the word apart from _FUNCEND.
    const auto bibliotheek = [&](const QString& pad, const QString& zegt) {
        proef.schrijf(QDir(proef.sjabloonmap).relativeFilePath(pad), u"_FUNCBEGI(Wie)"_s + zegt + u"[&&]_FUNCEND"_s);
    };
    // The output is the number that _USES gives for the place, followed by the result of Wie.
    // Without a library the number is missing and Wie remains as plain text.
    const auto gevonden = [&] { return proef.draai(u"_USES(\"hulp\") Wie"_s).trimmed(); };
    const QString plugin = testmap() + u"plugin/Lib"_s;
    bool zonderLibUser = false;
    // Refers to zonderLibUser instead of copying it, so changing the variable later affects the
    // following runs.
    proef.vooraf = [&](RapportLoop& loop) {
        loop.rapportInvoegtoepassingsmap = plugin;
        loop.rapportZonderLibUser = zonderLibUser;
    };
    EXPECT_EQ(gevonden(), u"Wie"_s);
    // The earlier libraries stay on disk, so each new one has to win from those already there.
    // Folder and file are spelled here with other capitals than the search uses.
    bibliotheek(NsKwistelFolder::geefSjablonenFolder() + u"LIB KWISTEL/Hulp.KSJL"_s, u"programma"_s);
    EXPECT_EQ(gevonden(), u"4 programma"_s);
    bibliotheek(NsKwistelFolder::geefInvoegtoepassingenFolder() + u"lib User/hulp.ksjl"_s, u"gebruiker"_s);
    EXPECT_EQ(gevonden(), u"2 gebruiker"_s);
    // With the user's folder switched off, the search falls back on the program's library although
    // the other file still exists.
    zonderLibUser = true;
    EXPECT_EQ(gevonden(), u"4 programma"_s);
    bibliotheek(plugin + u"/hulp.ksjl"_s, u"plugin"_s);
    EXPECT_EQ(gevonden(), u"3 plugin"_s);
    bibliotheek(proef.sjabloonmap + u"hulp.cfg"_s, u"cfg"_s);
    EXPECT_EQ(gevonden(), u"1 cfg"_s);
    // Beside the template a .ksjl file goes before a .cfg file of the same name, and both places
    // count as 1.
    bibliotheek(proef.sjabloonmap + u"hulp.ksjl"_s, u"eigen"_s);
    EXPECT_EQ(gevonden(), u"1 eigen"_s);

    // The file exists one folder up, but the name with "..\" must not reach it: _USES takes its
    // first choice, "nee", and the content does not appear.
    proef.schrijf(u"../geheim.cfg"_s, u"wachtwoord"_s);
    EXPECT_EQ(proef.draai(uR"(_USES("..\geheim","nee;ja"))"_s), u"nee"_s);
}

// Library a names b and b names a again, so loading has to stop at a file that is already in use.
// The function from a must still work afterwards. The [? ?] around _USES keeps its number out of
// the output.
TEST(Preprocessor, BibliothekenDieElkaarNoemenEindigen)
{
    Sjabloonproef proef;
    proef.schrijf(u"a.ksjl"_s, u"[?_USES(b)?]_FUNCBEGI(Zeg,wat)<wat>_FUNCEND"_s);
    proef.schrijf(u"b.ksjl"_s, u"[?_USES(a)?]"_s);
    EXPECT_TRUE(proef.draai(u"[?_USES(a)?]Zeg(dag)"_s).contains(u"<dag>")) << proef.log.toStdString();
    EXPECT_EQ(proef.status(), rsKlaar);
}
} // namespace
