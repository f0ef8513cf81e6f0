/*
 * Exercises the reading and writing of template files, the lexer, the table of words and the store
 * of variables apart from a running template. Input comes from a string through leesUit, or from
 * bytes that maak puts in the test folder. What is read or written goes to a string, a log or a
 * file, where the expectations look at it. The tests share no objects, but they reuse file names
 * such as a.ksj, so a test has to write its own file before it opens it.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "templates/clsSjabloonVariabelen.h"
#include "templates/clsSjabloonWizardIdentifier.h"
#include "templates/sjabloontokens.h"
#include <QFile>
#include <set>

using namespace Qt::StringLiterals;

namespace
{
using Bestand = ClsSjabloonBestand;

// Keeps each shown text as a separate entry, so that a test sees how the output was cut into
// pieces as well as what it says.
struct Eigenaar : ISjabloonEigenaar {
    void toonUitvoer(QStringView tekst) override { log << tekst.toString(); }
    bool debuggerActief() const override { return false; }
    void debuggerTekst(QStringView) override {}
    QStringList log;
};

// The bytes go to disk as they are, so encodings, byte order marks and line ends reach the reader
// unchanged. An existing file of that name gets the new contents.
QString maak(const QString& naam, const QByteArray& bytes)
{
    Bestandssysteem::vervangBestand(testmap() + naam, bytes);
    return testmap() + naam;
}

// A file that cannot be opened gives "(geen)", which keeps it apart from an empty file in a
// comparison.
QByteArray inhoud(const QString& pad)
{
    QFile bestand(pad);
    return bestand.open(QIODevice::ReadOnly) ? bestand.readAll() : "(geen)";
}

// The plain text, with each token between braces.
QString ontleed(const QString& tekst, bool operatoren = false, const Sjabloonparameters& parameters = {})
{
    ClsSjabloonTokens tokens;
    QString uit;
    auto bron = Bestand::leesUit(tekst);
    auto doel = Bestand::schrijfIn(uit);
    // leesToken does the copying: it writes the plain text in front of a token to doel and then
    // answers with the index of that token. When it finds no more tokens the loop ends, and the
    // text behind the last one has been copied by then.
    for (int index = 0; tokens.leesToken(bron, doel, index, parameters, ClsSjabloonTokens::kopieren, operatoren);)
        doel.schrijfTekst(QString(u'{' + tokens.element(index).naam + u'}'));
    return uit;
}

TEST(Sjabloonbestand, LeestElkeCoderingHetzelfde)
{
    // UTF-8 without and with a mark, a single-byte encoding, and UTF-16 in both byte orders. In
    // the third, E9 followed by a line end is not valid UTF-8, so the reader must fall back. Some
    // literals are split because a letter such as c or a directly behind \xBF or \xFE would be
    // read as part of the escape.
    for (const QByteArray& bytes : {"caf\xC3\xA9"_ba,
                                    "\xEF\xBB\xBF"
                                    "caf\xC3\xA9"_ba,
                                    "caf\xE9\n"_ba,
                                    "\xFF\xFE"
                                    "c\0a\0f\0\xE9\0"_ba,
                                    "\xFE\xFF\0c\0a\0f\0\xE9"_ba}) {
        Bestand bron(nullptr, maak(u"a.ksj"_s, bytes));
        ASSERT_EQ(bron.Open(Bestand::voorLezen), Bestand::geopend);
        EXPECT_EQ(bron.tekst().trimmed(), u"café"_s);
    }
    Eigenaar eigenaar;
    EXPECT_EQ(Bestand(&eigenaar, maak(u"leeg.ksj"_s, {})).Open(Bestand::voorLezen), Bestand::geenTekst);
    EXPECT_EQ(Bestand(&eigenaar, testmap() + u"weg"_s).Open(Bestand::voorLezen), Bestand::geenTekst);
    // FF FE 00 00 starts with the mark of UTF-16, so the reader has to look at four bytes to tell
    // UTF-32 from it.
    EXPECT_EQ(Bestand(&eigenaar, maak(u"b.ksj"_s, "\xFF\xFE\0\0a\0\0\0"_ba)).Open(Bestand::voorLezen),
              Bestand::leesfout);
    // Only the UTF-32 file is reported, as a message and a separate line end. An empty and a
    // missing file give geenTekst without a word in the log.
    EXPECT_EQ(eigenaar.log, (QStringList{u"Kwistel kan geen UTF32-bestanden lezen"_s, u"\r\n"_s}));
}

TEST(Sjabloonbestand, TeruggaanEnLegeRegels)
{
    // Positions: a is 0, the line end is 3 and 4, x is 8 and y is 11. Behind a, the blanks, the
    // line end and the indentation are skipped, so x is next. Behind x the same call does nothing,
    // because y still follows on that line.
    auto bron = Bestand::leesUit(u"a  \r\n   x  y"_s);
    bron.leesTeken();
    bron.slaLegeRestregelOver();
    EXPECT_EQ(bron.regel(), 2);
    EXPECT_TRUE(bron.opNieuweRegel());
    EXPECT_EQ(bron.leesTeken(), u'x');
    EXPECT_FALSE(bron.opNieuweRegel());
    bron.slaLegeRestregelOver();
    EXPECT_EQ(bron.kijkTeken(), u' ');
    bron.stapTerug(4);
    EXPECT_EQ(bron.regel(), 2);
    bron.zetTekenTerug();
    EXPECT_EQ(bron.regel(), 1);

    bron.herstelMarkeerpunt({11, 2});
    EXPECT_EQ(bron.leesTeken(), u'y');
    EXPECT_EQ(bron.leesTeken(), 0);
    // Putting back the end does not bring back y: the next read gives 0 again.
    bron.zetTekenTerug();
    EXPECT_EQ(bron.leesTeken(), 0);
}

TEST(Sjabloonbestand, EenVoortgangsbalkVolgtHetLezen)
{
    struct Balk : ISjabloonVoortgang {
        void zetBereik(std::uint32_t waarde) override { maximum = waarde; }
        void zetPositie(std::uint32_t waarde) override { positie = waarde; }
        // The 99 differs from the expected values, so the 0 after opening proves that Open has set
        // the position.
        std::uint32_t maximum = 99, positie = 99;
    } balk;
    // Six characters in seven bytes. After é the bar is at 1; skipping the blank, the line end and
    // two spaces brings it to 5, and going back to the mark returns it to 1.
    Bestand bron(nullptr, maak(u"a.ksj"_s, "\xC3\xA9 \n  x"), bmOverwrite, &balk);
    bron.Open(Bestand::voorLezen);
    EXPECT_EQ(balk.maximum, 6u); // characters, not bytes
    EXPECT_EQ(balk.positie, 0u);
    bron.leesTeken();
    EXPECT_EQ(balk.positie, 1u);
    const auto punt = bron.markeerpunt();
    bron.slaLegeRestregelOver();
    EXPECT_EQ(balk.positie, 5u);
    bron.herstelMarkeerpunt(punt);
    EXPECT_EQ(balk.positie, 1u);
}

TEST(Sjabloonbestand, BibliothekenHoudenHunEigenRegelnummers)
{
    const QString sjabloon = maak(u"a.ksj"_s, "een\ntwee"), bibliotheek = maak(u"b.ksjl"_s, "x\ny\nz\n");
    Bestand bron(nullptr, sjabloon);
    // A library can be joined once the template is open, not before.
    EXPECT_FALSE(bron.Join(bibliotheek));
    bron.Open(Bestand::voorLezen);
    ASSERT_TRUE(bron.Join(bibliotheek));
    EXPECT_EQ(bron.tekst(), u"een\ntwee\r\nx\ny\nz\n"_s);
    for (const auto& [regel, naam, bronregel] :
         {std::tuple(2, sjabloon, 2), {3, bibliotheek, 1}, {5, bibliotheek, 3}, {6, QString(), -1}}) {
        EXPECT_EQ(bron.bestandsnaamVanRegel(regel), naam);
        EXPECT_EQ(bron.bronregelVanRegel(regel), bronregel);
    }
    // Counts the template and the library joined above. Join refuses beyond 20 files; the 30 keeps
    // the loop finite if it would not.
    int aantal = 2;
    while (aantal < 30 && bron.Join(bibliotheek))
        ++aantal;
    EXPECT_EQ(aantal, 20);
    EXPECT_FALSE(Bestand::leesUit(u"a"_s).Join(bibliotheek));
}

TEST(Sjabloonbestand, Schrijfwijzen)
{
    const QDateTime vroeger(QDate(2001, 1, 1), QTime(1, 0));
    // Without oud there is no file beforehand; onaangeroerd means that the old time of change must
    // survive. For bmIfNewer, "abéd staart" begins with the whole new text, so comparing no
    // further than the written length would wrongly call it equal.
    const struct {
        eSjabloonbestandsmodus modus;
        const char *oud, *nieuw;
        bool onaangeroerd;
    } gevallen[] = {
        {bmOverwrite, "abéd", "abéd", false},      {bmIfNewer, "abéd", "abéd", true},
        {bmIfNewer, "abéx", "abéd", false},        {bmIfNewer, "ab", "abéd", false},
        {bmIfNewer, "abéd staart", "abéd", false}, {bmIfNewer, nullptr, "abéd", false},
        {bmIfNotExist, "oud", "oud", true},        {bmIfNotExist, nullptr, "abéd", false},
        {bmAppend, "oud", "oudabéd", false},       {bmAppend, nullptr, "abéd", false},
    };
    const QString pad = testmap() + u"uit.txt"_s;
    for (const auto& geval : gevallen) {
        QFile::remove(pad);
        if (geval.oud)
            Bestandssysteem::zetGewijzigdOp(maak(u"uit.txt"_s, geval.oud), vroeger);
        Bestand uit(nullptr, pad, geval.modus);
        uit.Open(Bestand::voorSchrijven);
        // Written in two pieces, so that the comparison of bmIfNewer has to continue from one call
        // to the next.
        uit.schrijfTekst(u"ab");
        uit.schrijfTekst(u"éd");
        // Must come before the contents are read: that the old file is longer than the new text is
        // known only after the last piece.
        uit.sluit();
        EXPECT_EQ(inhoud(pad), geval.nieuw) << &geval - gevallen;
        EXPECT_EQ(Bestandssysteem::gewijzigdOp(pad) == vroeger, geval.onaangeroerd) << &geval - gevallen;
    }
    Bestand uit(nullptr, pad);
    uit.Open(Bestand::voorSchrijven);
    // The failure has to surface in schrijfTekst itself, not first when the file is closed.
    const Stroomuitval vol(0);
    EXPECT_THROW(uit.schrijfTekst(u"past niet"), EBestandsfout);
}

TEST(Sjabloonbestand, LogKrijgtRegelsZonderCr)
{
    Eigenaar eigenaar;
    Bestand::logboek(&eigenaar).schrijfTekst(u"x\r\ny");
    EXPECT_EQ(eigenaar.log, (QStringList{u"x"_s, u"\n"_s, u"y"_s}));
}

TEST(Sjabloonlexer, ScheidtTokensVanTekst)
{
    const QString lang(500, u'w');
    // Text and expected result, with tokens between braces. A name counts as a whole word in its
    // exact case, so _SURN_NAME, _surn and _SURNé stay text. The mark :. drops the rest of its
    // line with the line end and the next indentation. Comments nest, and an unclosed one runs to
    // the end. Of a blank line the blanks and line end go, but the indentation behind it stays; a
    // no-break space is no indentation.
    const std::pair<QString, QString> gevallen[] = {
        {u""_s, u""_s},
        {u"a _SURN,_NAME"_s, u"a {_SURN},{_NAME}"_s},
        {u"_SURN_NAME _surn _SURNé"_s, u"_SURN_NAME _surn _SURNé"_s},
        {u"[&_&][a]:?&["_s, u"{[&}_{&]}[a]:?&["_s},
        {u"a:. weg _SURN\n\t  b:.einde"_s, u"ab"_s},
        {u"a[# 1 [# 2 #] _SURN #] b[# open _SURN"_s, u"a b"_s},
        {u" \t x\n   y"_s, u" \t x\ny"_s},
        {u"\n\n  x"_s, u"\n  x"_s},
        {u"\n   \n  x"_s, u"\n  x"_s},
        {u"\r\n\r\nb"_s, u"\r\n\nb"_s},
        {u"\n\u00A0x"_s, u"\n\u00A0x"_s},
        {u"a<=b"_s, u"a<=b"_s},
        {lang + u" _D"_s, lang + u" {_D}"_s},
    };
    for (const auto& [tekst, verwacht] : gevallen)
        EXPECT_EQ(ontleed(tekst), verwacht);
    // Operators do not come back as tokens, hence no braces: they are copied between [& and &].
    // The two characters of <= stay together.
    EXPECT_EQ(ontleed(u"a<=b !c ="_s, true), u"a[&<=&]b [&!&]c [&=&]"_s);

    Sjabloonparameters parameters(2);
    parameters[0].naam = u"wie"_s;
    parameters[0].zetTekst(u"Jan"_s);
    parameters[1].naam = u"n"_s;
    parameters[1].zetGetal(-3);
    // Parameters are replaced by their values in the copied text, again as whole words: n becomes
    // -3, but wiel is not touched by wie.
    EXPECT_EQ(ontleed(u"wie is n, wiel"_s, false, parameters), u"Jan is -3, wiel"_s);
}

TEST(Sjabloonlexer, EenStapLeestAlleenEenTokenDatDirectVolgt)
{
    ClsSjabloonTokens tokens;
    auto niets = Bestand::prullenbak();
    int index = 0;
    // None of these has a token at the very start; a blank or line end before _SURN is enough to
    // refuse it. A refusal must leave position and line as they were.
    for (const QString& tekst : {u"[a"_s, u"["_s, u"woord"_s, u" _SURN"_s, u"\n_SURN"_s}) {
        auto bron = Bestand::leesUit(tekst);
        EXPECT_EQ(tokens.leesTokenEenvoudig(bron, niets, index), tkGeen);
        EXPECT_EQ(bron.markeerpunt().positie, 0u);
        EXPECT_EQ(bron.regel(), 1);
    }
    auto bron = Bestand::leesUit(u"[# #]_UPPE[:"_s);
    EXPECT_EQ(tokens.leesTokenEenvoudig(bron, niets, index), tkUPPE);
    // Hands the token back for one read: the next call gives _UPPE again without reading, and the
    // one after that goes on with [: in the text.
    tokens.teruggelegdeIndex = index;
    EXPECT_EQ(tokens.leesTokenEenvoudig(bron, niets, index), tkUPPE);
    EXPECT_EQ(tokens.leesTokenEenvoudig(bron, niets, index), tkWaardeBegin);
}

TEST(Sjabloontokens, ElkeNaamWordtGevondenOokNaNieuweFuncties)
{
    // These share their number with another word, so they are left out of the check on unique
    // numbers. Their names must still be unique.
    const QStringList tweedeNamen = {u"_FACTREMA"_s, u"_RELADIV"_s, u"_RELACDAT"_s, u"_PRIVFILT"_s};
    ClsSjabloonTokens tokens;
    std::set<QString> namen;
    std::set<int> nummers;
    // Adds F0, F7, F14 up to F1995 before the table is searched, so that the search proves the
    // fixed words are still found among 286 functions. F15 is no multiple of 7 and gives the
    // element "error".
    for (int i = 0; i < 2000; i += 7)
        EXPECT_TRUE(tokens.voegFunctieToe(u"F%1"_s.arg(i), {}));
    EXPECT_FALSE(tokens.voegFunctieToe(u"_SURN"_s, {}));
    for (const ClsSjabloonIdentifier& woord : ClsSjabloonTokens::tabel()) {
        EXPECT_EQ(tokens.element(tokens.zoek(woord.naam)).id, woord.id);
        EXPECT_TRUE(namen.insert(woord.naam).second) << woord.naam.toStdString();
        if (!tweedeNamen.contains(woord.naam)) {
            EXPECT_TRUE(nummers.insert(woord.id).second) << woord.naam.toStdString() << " has the number of another";
        }
    }
    EXPECT_EQ(tokens.zoek(u""), 0);
    EXPECT_EQ(tokens.element(tokens.zoek(u"F14")).id, tkFunctie);
    EXPECT_EQ(tokens.element(tokens.zoek(u"F15")).naam, u"error"_s);
    EXPECT_EQ(ClsSjabloonIdentifierLijst().zoek(u""), -1);

    ClsWizardTokens wizard;
    // A second definition is refused and leaves the first in place: the number stays 13 and does
    // not become 2.
    EXPECT_EQ(wizard.definieer({u"_WIZPAR1"_s, 2}), -1);
    EXPECT_EQ(wizard[u"_WIZPAR1"_s].nummer, 13);
    EXPECT_FALSE(wizard.bestaat(u"_wizfont"_s));
}

TEST(Sjabloonvariabelen, BlijvenBestaanTotZeVerwijderdWorden)
{
    ClsSjabloonVariabelen variabelen;
    ClsSjabloonVariabele waarde{u"oud"_s, 9};
    // An unknown name gives 3 and leaves waarde alone, so its 9 is still there.
    EXPECT_EQ(variabelen.geef(u"a"_s, waarde), 3);
    EXPECT_EQ(variabelen.zetGetal(u"a"_s, 1), 3);
    EXPECT_EQ(waarde.getal, 9);
    EXPECT_EQ(variabelen.definieer(u"a"_s), 1);
    variabelen.zetGetal(u"a"_s, 7);
    // Defining again gives -1 and keeps the 7. The following geef overwrites both fields of
    // waarde.
    EXPECT_EQ(variabelen.definieer(u"a"_s), -1);
    variabelen.geef(u"a"_s, waarde);
    EXPECT_EQ(waarde.tekst + QString::number(waarde.getal), u"a7"_s);
    // Clears the values but keeps the names: geef then answers 5 with a 0, not the 3 of an unknown
    // name. After verwijder the name is really gone.
    variabelen.wisAlles();
    EXPECT_EQ(variabelen.geef(u"a"_s, waarde), 5);
    EXPECT_EQ(waarde.getal, 0);
    EXPECT_EQ(variabelen.verwijder(u"A"_s), 3);
    EXPECT_EQ(variabelen.verwijder(u"a"_s), 4);
    EXPECT_FALSE(variabelen.bestaat(u"a"_s));
}
} // namespace
