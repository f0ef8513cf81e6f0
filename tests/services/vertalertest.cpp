/*
 * Loads translation tables from small files and looks texts up in both directions. ClsVertaler
 * keeps its table and language number in static state, so every load affects all later lookups and
 * the fixture clears them after each test. A load combines a main table with an optional one of
 * the user. Most failures fall back to Dutch, which shows as the text coming back unchanged.
 */
#include "hulp/testomgeving.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include <QFile>

namespace
{
struct Vertaler : testing::Test {
    // Runs even when an ASSERT leaves the test halfway, so neither the table nor the logging
    // switch leaks into the next test.
    ~Vertaler() override
    {
        ClsVertaler::wisTabellen();
        uitgebreidLoggen = false;
    }
    // The QFile closes when the function returns, so the content is on disk before the table is
    // loaded.
    static QString maak(const QString& naam, const QByteArray& inhoud)
    {
        QFile bestand(testmap() + naam);
        EXPECT_TRUE(bestand.open(QIODevice::WriteOnly));
        bestand.write(inhoud);
        return bestand.fileName();
    }
    // Without a second table it passes a path that does not exist, since a user need not have one.
    static bool laad(const QByteArray& atr, const QByteArray& utr = {})
    {
        return ClsVertaler::laadVertaaltabel(maak(QStringLiteral("engels.atr"), atr),
                                             utr.isEmpty() ? QStringLiteral("/nergens.utr")
                                                           : maak(QStringLiteral("engels.utr"), utr));
    }
};
QString v(const char* text)
{
    return ClsVertaler::vertaal(QString::fromUtf8(text));
}
QString terug(const char* text)
{
    return ClsVertaler::vertaalTerug(QString::fromUtf8(text));
}
} // namespace

TEST_F(Vertaler, TextsGoToTheLanguageAndBack)
{
    EXPECT_EQ(v("Ja"), QStringLiteral("Ja"));
    // Between the two texts may stand an equals sign, a comma, a space or nothing, and further
    // texts on the line are ignored. Both files feed one table.
    ASSERT_TRUE(laad("_lang( 7 )\r\n; comment\r\n\"Ja\" = \"Yes\"\r\n\"Nee\",\"No\" \"x\" \"y\"\r\n\r\n\"Leeg\"\"\"\r\n"
                     "\"overleden\" \"dead\"\r\n\"dood\" \"dead\"\r\n",
                     "\"Één\r\nregel\" = \"One\r\nline\"\r\n\"Laatste\" \"Last\""));
    EXPECT_EQ(ClsVertaler::taalnummer(), 7u);
    const std::pair<const char*, const char*> gevallen[] = {
        {"Ja", "Yes"},
        {"ja", "ja"},
        {"Nee", "No"},
        {"x", "x"},
        {"Leeg", "Leeg"}, // an empty translation is none
        {"overleden", "dead"},
        {"dood", "dead"},
        {"&Nee", "No"}, // without its key
        {"&Anders", "&Anders"},
        {"Één\r\nregel", "One\r\nline"},
        {"", ""},
        {"Laatste", "Last"},
    };
    for (const auto& [dutch, engels] : gevallen)
        EXPECT_EQ(v(dutch), QString::fromUtf8(engels));
    EXPECT_EQ(terug("Yes"), QStringLiteral("Ja"));
    EXPECT_EQ(terug(""), QString());
    // Two Dutch words share this translation, and which of them comes back is left open.
    EXPECT_TRUE(terug("dead") == QStringLiteral("dood") || terug("dead") == QStringLiteral("overleden"));

    EXPECT_FALSE(ClsVertaler::laadVertaaltabel(QStringLiteral("/nergens.atr"), QStringLiteral("/nergens.utr")));
    EXPECT_EQ(v("Ja"), QStringLiteral("Ja"));
    EXPECT_EQ(ClsVertaler::taalnummer(), 0u); // pages on the web open in Dutch again
}

TEST_F(Vertaler, ATableWithAFaultGivesDutch)
{
    const QByteArray goed = "\"Ja\" \"Yes\"\r\n";
    // The first two hold a complete pair and still fail: one has no line end, the other only a
    // line feed.
    for (const QByteArray& tabel : {QByteArray("\"Ja\" \"Yes\""), QByteArray("\"Ja\" \"Yes\"\n"),
                                    goed + "\"Nee\" \"No\r\n", QByteArray("_LANG("), QByteArray("niets\r\n")}) {
        // Loaded again in each round, so that an untranslated "Ja" proves that the faulty table
        // also removed the good one.
        ASSERT_TRUE(laad(goed));
        EXPECT_FALSE(laad(tabel)) << tabel.constData();
        EXPECT_EQ(v("Ja"), QStringLiteral("Ja"));
    }
    // The last line of the shipped file swallows the first of the user's when it doesn't end.
    ASSERT_TRUE(laad(goed + "\"Nee\" \"No\"", "\"Weg\" \"Gone\"\r\n"));
    EXPECT_EQ(v("Weg"), QStringLiteral("Weg"));

    // Detailed logging tells where the fault is, and finds texts over two lines.
    uitgebreidLoggen = true;
    meldingscript().verwacht(QStringLiteral("Fout in vertaaltabel engels.atr (regel 3)"));
    EXPECT_FALSE(laad(goed + "\"Nee\r\n\" \"No\"\r\n"));

    // An unreadable file leaves the old table.
    uitgebreidLoggen = false;
    ASSERT_TRUE(laad(goed));
    // This raises an exception where a faulty table only returns false.
    EXPECT_ANY_THROW(laad(QByteArray("\0\0\xFE\xFF", 4)));
    EXPECT_EQ(v("Ja"), QStringLiteral("Yes"));
}
