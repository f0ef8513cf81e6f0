/*
 * Runs templates that write, copy and delete files, and checks what is on disk afterwards, what
 * the loop reports and which message the run gives. The fixture joins Google Test with
 * Sjabloonproef: leg puts a file in place, draai or melding runs a template, and bestand,
 * bestanden and allesIn show the result. Output goes below wortel unless a template chooses
 * otherwise, while sjabloonmap holds the template and its own files. The later tests are about
 * limits: which files a template may replace or remove, and which folders it may reach.
 */
#include "hulp/sjabloonproef.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include "settings/nsInstellingen.h"
#include <QDirIterator>

using namespace Qt::StringLiterals;

namespace
{
class Sjabloonbestanden : public testing::Test, public Sjabloonproef
{
protected:
    // The < in the surname shows what each use does with it: &lt; in an HTML page, a_b in a file
    // name.
    Sjabloonbestanden() { start = boom.persoon(u"Jan"_s, u"a<b"_s); }

    void leg(const QString& pad, const QString& inhoud = u"oud"_s) const
    {
        // schrijf takes a path relative to sjabloonmap, so an absolute path is converted first.
        schrijf(QDir(sjabloonmap).relativeFilePath(pad), inhoud);
    }
    QString melding(const QString& sjabloon)
    {
        return draai(sjabloon).section(u'\n', 0, 0).remove(u"Fout - proef.ksj [1]: "_s);
    }
    static QStringList allesIn(const QString& map)
    {
        QStringList namen;
        // Hidden entries count too, so bookkeeping files show up in the lists. The map must end in
        // a slash, or the names would start with one.
        for (QDirIterator i(map, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
             i.hasNext();)
            namen << i.next().mid(map.size());
        // The iterator promises no order, so sorting makes the lists comparable.
        namen.sort();
        return namen;
    }
    const QString wortel = NsKwistelFolder::geefRapportuitvoerFolder();
};

TEST_F(Sjabloonbestanden, EenSchrijfblokWordtEenBestand)
{
    // The written text goes to the file, not to the output of draai, and kaart gets its extension
    // from _FILEMODE.
    EXPECT_EQ(draai(uR"([?_FILEMODE("html","overwrite")_FILENAME("kaart")?]_WRITBEGI<p>_SURN</p>_WRITEND)"_s), u""_s);
    EXPECT_EQ(bestand(u"kaart.html"_s), u"<p>a&lt;b</p>"_s);
    EXPECT_EQ(loop->rapportResultaatbestand, u"kaart.html"_s);
    EXPECT_EQ(loop->rapportUitvoersoort, u"html"_s);
    EXPECT_EQ(loop->rapportMapNieuw, rmVanLoop);

    // The leading dots are dropped from the extension. Without _FILENAME both blocks go to
    // kwisteltmp, and append puts the second behind the first.
    EXPECT_EQ(draai(u"_FILEMODE(\"..rtf\",append)_FILEMODE;_WRITBEGI 1 _WRITEND;_WRITBEGI 2 _WRITEND"_s), u"rtf;;"_s);
    EXPECT_EQ(bestand(u"kwisteltmp.rtf"_s), u" 1  2 "_s);

    // Index.HTML and index.html are one file, so ifNotExist keeps the 1 and skips the 2. The empty
    // block makes no file, and _BRK ends the run before 4 but keeps the 3.
    draai(uR"(_METAWINDOW _FILEMODE(txt,ifNotExist)_FILENAME("Index.HTML")_WRITBEGI 1 _WRITEND
              _FILENAME("index.html")_WRITBEGI 2 _WRITEND
              _FILENAME(leeg)_WRITBEGI[&&]_WRITEND _FILENAME(later)_WRITBEGI 3 _BRK 4 _WRITEND)"_s);
    EXPECT_EQ(bestanden(), (QStringList{u"index.html"_s, u"later.txt"_s}));
    EXPECT_EQ(bestand(u"index.html"_s), u" 1 "_s);
    EXPECT_EQ(loop->rapportResultaatbestand, u"index.html"_s);
    EXPECT_NE(loop->rapportUitvoermap, wortel);
}

TEST_F(Sjabloonbestanden, LinkIsDeNaamVanHetBestandVanEenPersoon)
{
    const QString naam = u"a_b_jan_%1.htm"_s.arg(start);
    EXPECT_EQ(draai(u"_FILEMODE(\"htm\")_LINK[&&]_FILENAME(_METALINK)_WRITBEGI x _WRITEND"_s), naam);
    EXPECT_EQ(bestanden(), QStringList{naam});
    EXPECT_EQ(draai(uR"(_METALINK("P-_CODEINTE")_LINK)"_s), u"p-%1"_s.arg(start));

    // The question after _LINK picks + if there is a link and - if not; the set is the same in
    // both runs, only the privacy setting differs.
    const QString vraag = u"_LINK?_BEGI+_ELSE-_END"_s, vul = u"_SETDEF(s)_SETFILL(s,_ASCE)"_s;
    EXPECT_EQ(draai(vul + vraag), u"+"_s);
    EXPECT_EQ(draai(vul + uR"(_METAPRIVATE(levend,"1"))"_s + vraag), u"-"_s);
}

TEST_F(Sjabloonbestanden, EenBestandInGebruikStoptHetRapport)
{
    leg(wortel + u"Site/a.txt"_s);
    Bestandssysteem::Slot slot;
    // The test itself holds the file, so the first block cannot replace it. The run must stop
    // there: b.txt is never written. The template says site, yet the existing folder Site is used.
    ASSERT_TRUE(slot.neem(wortel + u"Site/a.txt"_s));
    draai(uR"(_METAPATH(site)_FILENAME("a.txt")_WRITBEGI a _WRITEND _FILENAME("b.txt")_WRITBEGI b _WRITEND)"_s);
    EXPECT_EQ(status(), rsAfgebroken);
    EXPECT_TRUE(dozen.value(0).contains(u"a.txt wordt door een ander proces gebruikt."));
    EXPECT_EQ(bestanden(), QStringList{u"a.txt"_s});
}

TEST_F(Sjabloonbestanden, EenVolleSchijfIsGeenGeslaagdRapport)
{
    schrijf(u"keuze.cfg"_s, u"oud"_s);
    leg(wortel + u"Site/keuze.cfg"_s, u"nieuw"_s);
    // From here on writing fails as on a full disk, so the files the test needs are put down
    // before it.
    const VollopendeSchijf schijf(0);
    EXPECT_TRUE(draai(uR"(_FILENAME("a.txt")_WRITBEGI a _WRITEND)"_s).contains(u"wegschrijven van het rapport"))
        << log.toStdString();
    EXPECT_NE(status(), rsKlaar);
    EXPECT_EQ(melding(uR"(_METAPATH(Site)_FILECOPYBACK("keuze.cfg",keuze))"_s),
              u"_FILECOPYBACK: het kopiëren van het bestand is niet gelukt (de schijf is vol)"_s);
    // The old file must survive a failed copy; opening the target for writing first would already
    // have emptied it.
    EXPECT_EQ(bestand(sjabloonmap + u"keuze.cfg"_s), u"oud"_s);
}

TEST_F(Sjabloonbestanden, MetapathKiestDeMap)
{
    const QString blok = uR"(_FILENAME("a.txt")_WRITBEGI a _WRITEND)"_s,
                  gedcom = NsKwistelFolder::geefGedcomExportFolder();
    const std::pair<QString, QString> gevallen[] = {
        {uR"(_METAPATH("Site","g"))"_s + blok, wortel + u"Site/"_s},
        {uR"(_METAPATH("Site\_NAME\","Gemaakt"))"_s + blok, wortel + u"Site/Jan/"_s},
        {uR"(_METAPATH("_FILEPATH[&vast&]",g))"_s + blok, wortel + u"vast/"_s},
        {uR"(_METAPATH("_GEDCEXPPATH",g))"_s + blok, gedcom},
        {uR"x(_TRAN("_METAPATH(stil,g)"))x"_s + blok, wortel + u"stil/"_s},
        {blok + u" _BRK _METAPATH(later)"_s, wortel},
    };
    for (const auto& [sjabloon, map] : gevallen) {
        EXPECT_EQ(draai(sjabloon).trimmed(), u""_s);
        EXPECT_EQ(loop->rapportUitvoermap, map);
        EXPECT_EQ(bestand(u"a.txt"_s), u" a "_s);
        EXPECT_EQ(loop->rapportMapNieuw, rmVanSjabloon); // so that nobody deletes it afterwards
    }
    // Not one page of a site lands among other reports because its folder is away.
    const QStringList voor = QDir(wortel).entryList(QDir::Files);
    EXPECT_EQ(melding(u"_METAPATH(weg)"_s + blok), u"Doelmap bestaat niet: "_s + wortel + u"weg/"_s);
    // An earlier case left a.txt as a file in wortel, so no folder of that name can be made.
    EXPECT_EQ(melding(uR"(_METAPATH("a.txt\b",g))"_s + blok),
              u"Doelmap kan niet gemaakt worden (bestaat al): "_s + wortel + u"a.txt/b/"_s);
    EXPECT_EQ(QDir(wortel).entryList(QDir::Files), voor);
    EXPECT_EQ(melding(u"_METAPATH(Site,X)"_s),
              u"Informatie - proef.ksj [1]: Parameter x bij _METAPATH wordt niet ondersteund"_s);
}

TEST_F(Sjabloonbestanden, KopieertUitDeMappenVanHetSjabloon)
{
    schrijf(u"Stijl.css"_s, u"eigen"_s);
    leg(NsKwistelFolder::geefInvoegtoepassingenFolder() + u"lib User/logo.png"_s, u"gebruiker"_s);
    leg(NsKwistelFolder::geefSjablonenFolder() + u"lib Kwistel/logo.png"_s, u"programma"_s);
    // A name without an extension takes that of the other name: stijl with s.css finds Stijl.css,
    // whatever the case. In _FILECOPYBACK(terug,a) neither has one, so it looks for plain a and
    // fails; the copies after it still go ahead. Of the two logos the one in lib User wins.
    const QString uitkomst =
        draai(uR"x(_FILECOPY("logo.png","a")_FILECOPY("logo.png","css\b.png")_FILECOPY(stijl,"s.css")
                        _TRAN("_FILECOPYBACK(terug,a)")_FILECOPY("logo.png",a)_FILECOPYBACK("terug.png",a))x"_s);
    EXPECT_EQ(uitkomst.section(u"]: "_s, 1), u"_FILECOPYBACK: bestand "_s + loop->rapportUitvoermap +
                                                 u"a bestaat niet\nAfgebroken wegens fouten in het sjabloon\n"_s);
    EXPECT_EQ(bestand(u"css/b.png"_s), u"gebruiker"_s);
    EXPECT_EQ(bestand(u"s.css"_s), u"eigen"_s);
    EXPECT_EQ(bestand(sjabloonmap + u"terug.png"_s), u"gebruiker"_s);
    // The extensions must match in case too: CSS and css count as different.
    EXPECT_EQ(melding(uR"(_FILECOPY("stijl.CSS","a.css"))"_s), u"_FILECOPY: bestandsextenties niet gelijk"_s);
    EXPECT_EQ(melding(uR"(_FILECOPY(weg,"a.css"))"_s),
              u"_FILECOPY: bestand "_s + sjabloonmap + u"weg.css bestaat niet"_s);
}

TEST_F(Sjabloonbestanden, TerugkopierenBlijftUitDeMappenVanAndereSjablonen)
{
    const QString plugins = NsKwistelFolder::geefInvoegtoepassingenFolder();
    // Moves the template into the plugin folder just before the run, so that copying back has this
    // folder as its target. The text is read under the old name before the name changes.
    vooraf = [&](RapportLoop& loop) {
        leg(plugins + u"proef.ksj"_s, bestand(loop.rapportSjabloonnaam));
        loop.rapportSjabloonnaam = plugins + u"proef.ksj"_s;
    };
    // The .kplg file marks Ander as the folder of another plugin.
    leg(plugins + u"Ander/ander.kplg"_s);
    const auto terug = [&](const QString& naam) {
        return melding(uR"(_FILENAME("a.ksjl")_WRITBEGI nieuw _WRITEND[&&]_FILECOPYBACK("%1","a.ksjl"))"_s.arg(naam));
    };
    // The refusal must hold however the path is spelled: with a backslash, a leading ./, other
    // capitals, or a folder deeper.
    for (const QString& naam : {uR"(lib User\Kwistel basis)"_s, u"./LIB USER/a"_s, u"Ander/a"_s, u"ander/Lib/a"_s})
        EXPECT_EQ(terug(naam), u"_FILECOPYBACK: het kopiëren van het bestand is niet gelukt"_s) << naam.toStdString();
    leg(plugins + u"eigen.ksjl"_s);
    EXPECT_EQ(terug(u"eigen"_s), u"_FILECOPYBACK: het kopiëren van het bestand is niet gelukt"_s); // of the user
    // The second round replaces what the first one put back, which is allowed, unlike replacing
    // eigen.ksjl.
    for (int keer = 0; keer < 2; ++keer)
        EXPECT_EQ(terug(u"Keuze"_s), u""_s);
    EXPECT_EQ(terug(u"eigen/a"_s), u""_s);
    EXPECT_EQ(bestand(plugins + u"Keuze.ksjl"_s), u" nieuw "_s);
    EXPECT_EQ(allesIn(plugins),
              (QStringList{u".geleverd-teruggezet"_s, u"Ander"_s, u"Ander/ander.kplg"_s, u"Keuze.ksjl"_s, u"eigen"_s,
                           u"eigen.ksjl"_s, u"eigen/a.ksjl"_s, u"proef.ksj"_s}));
}

TEST_F(Sjabloonbestanden, WistAlleenWatSjablonenSchreven)
{
    const auto paginas = [](const QString& map) {
        return uR"(_METAPATH("%1",g)_FILENAME("1.html")_WRITBEGI a _WRITEND _FILENAME("2.html")_WRITBEGI b _WRITEND)"_s
            .arg(map);
    };
    for (const QString& map : {u"A/sub"_s, u"A"_s, u"B"_s, u"C"_s})
        draai(paginas(map));
    leg(wortel + u"A/brief.odt"_s);
    // Changed after the template wrote it, so it no longer counts as the template's own and must
    // survive _DELEPATH.
    leg(wortel + u"C/2.html"_s, u"zelf verbeterd"_s);
    // One call per folder: A is given in lower case through _FILEPATH, B with a backslash, and C
    // with the whole path in capitals. All three must find the real folder.
    EXPECT_EQ(
        draai(uR"(_CLEAPATH([:_FILEPATH[&a&]:])_DELEPATH("_FILEPATH\B")_DELEPATH("%1c"))"_s.arg(wortel.toUpper())),
        u""_s);
    QStringList over = allesIn(wortel);
    // Looks only at the first character of the relative path, so it drops hidden entries and names
    // with a digit directly in wortel, while A/1.html would still be noticed.
    over.removeIf([](const QString& naam) { return naam.startsWith(u'.') || naam[0].isDigit(); });
    EXPECT_EQ(over, (QStringList{u"A"_s, u"A/brief.odt"_s, u"C"_s, u"C/2.html"_s}));
    // Three spellings of the output folder itself; only a folder below it may be deleted.
    for (const QString& zelf : {wortel, wortel + u"./"_s, wortel + u"\\"_s})
        EXPECT_EQ(melding(u"_DELEPATH(\"%1\")"_s.arg(zelf)),
                  u"_DELEPATH kan alleen op een submap in de uitvoermap uitgevoerd worden"_s);
}

TEST_F(Sjabloonbestanden, EenNieuweSiteLaatNietsVanDeVorigeStaan)
{
    const auto site = [&](const QString& map, const QStringList& paginas) {
        QString sjabloon = u"_METAPATH(\"%1\",g)"_s.arg(map);
        for (const QString& naam : paginas)
            sjabloon += u"_FILENAME(\"%1\")_WRITBEGI x _WRITEND "_s.arg(naam);
        draai(sjabloon);
    };
    site(u"mijn"_s, {u"index.html"_s, u"levend.html"_s, u"gendex.txt"_s, u"oud.html"_s});
    site(u"ander"_s, {u"index.html"_s, u"levend.html"_s});
    leg(wortel + u"mijn/eigen.html"_s);
    site(u"mijn"_s, {u"los.html"_s}); // no whole site
    EXPECT_TRUE(QFile::exists(wortel + u"mijn/levend.html"_s));
    // With index.html among its pages this run counts as a whole site: levend.html, gendex.txt and
    // los.html from earlier runs go. The file eigen.html was not written by a template and stays,
    // as does the site in ander.
    site(u"mijn"_s, {u"index.html"_s, u"oud.html"_s});
    EXPECT_EQ(allesIn(wortel + u"mijn/"_s), (QStringList{u"eigen.html"_s, u"index.html"_s, u"oud.html"_s}));
    EXPECT_EQ(allesIn(wortel + u"ander/"_s), (QStringList{u"index.html"_s, u"levend.html"_s}));
}

TEST_F(Sjabloonbestanden, EenSjabloonVervangtAlleenPaginas)
{
    const QString gedcom = NsKwistelFolder::geefGedcomExportFolder();
    const QString schrijf = uR"(_FILENAME("%1")_WRITBEGI nieuw _WRITEND)"_s;
    for (const QString& pad : {wortel + u"Familie.kwsb"_s, wortel + u"kopie.kwx"_s, wortel + u"foto.jpg"_s,
                               gedcom + u"Familie.ged"_s, gedcom + u"brief.txt"_s}) {
        leg(pad);
        // Splits the path, since the folder goes to _METAPATH and the rest to _FILENAME. An
        // absolute path is accepted here because it lies in a permitted folder.
        const QString map = NsBestand::mapUitPad(pad);
        draai(u"_METAPATH(\"%1\")"_s.arg(map) + schrijf.arg(pad.mid(map.size())));
        EXPECT_EQ(bestand(pad), u"oud"_s);
    }
    draai(uR"(_METAPATH("_GEDCEXPPATH\.config",g))"_s + schrijf.arg(u"x.txt"_s));
    EXPECT_FALSE(QFile::exists(gedcom + u".config/x.txt"_s));
    // The second round overwrites the file of the first; brief.txt was refused above because no
    // template had written it.
    for (int keer = 0; keer < 2; ++keer) // and what a template wrote there itself
        EXPECT_EQ(draai(u"_METAPATH(\"%1\")"_s.arg(gedcom) + schrijf.arg(u"lijst.txt"_s)), u""_s);
}

TEST_F(Sjabloonbestanden, GeenSjabloonKomtBuitenZijnMappen)
{
    const QString buiten = testmap() + u"buiten/"_s;
    leg(buiten + u"geheim.txt"_s);
    // Makes a real folder a.x, so that a.x/../deur/b in the table below leads to an existing
    // place.
    leg(wortel + u"sub/a.x/plek"_s);
    schrijf(u"eigen.txt"_s, u"nieuw"_s);
    // Links that lead out of the output folder, one of its subfolders and the template folder; the
    // paths in the table try to pass through them.
    for (const QString& koppeling : {wortel + u"deur"_s, wortel + u"sub/deur"_s, sjabloonmap + u"deur"_s})
        ASSERT_TRUE(QFile::link(buiten, koppeling));
    ASSERT_TRUE(QFile::link(buiten + u"geheim.txt"_s, wortel + u"sub/val.txt"_s));

    const QString absoluut = u"Een absoluut pad in %1 is niet toegestaan. Gebruik een relatief pad tov de uitvoermap"_s;
    const QString blok = u"_WRITBEGI a _WRITEND"_s, mislukt = u": het kopiëren van het bestand is niet gelukt"_s;
    // Each pair is a template and the message it must give. An empty message means the run goes
    // through within its own folders, such as the last case: deleting sub removes the links in it
    // but not what they point to.
    const std::pair<QString, QString> gevallen[] = {
        {u"_METAPATH(\"%1\",g)"_s.arg(buiten) + blok, absoluut.arg(u"_METAPATH"_s)},
        {uR"(_METAPATH("C:\x",g))"_s + blok, absoluut.arg(u"_METAPATH"_s)},
        {uR"(_METAPATH("deur\nieuw",g))"_s + blok, absoluut.arg(u"_METAPATH"_s)},
        {uR"(_METAPATH("..\..\..\buiten",g))"_s + blok, u"Gebruik .. in het pad niet toegestaan"_s},
        {uR"(_FILENAME("..\..\..\..\buiten\a.txt"))"_s + blok, u""_s}, // one name, in the folder itself
        {uR"(_METAPATH(sub)_FILEMODE("x/../deur/b",overwrite)_FILENAME(a))"_s + blok,
         u"_WRITBEGI: bestandsnaam a.x/../deur/b is niet toegestaan"_s},
        {uR"(_METAPATH(sub)_FILENAME("val.txt"))"_s + blok, u"_WRITBEGI: bestandsnaam val.txt is niet toegestaan"_s},
        {uR"(_FILECOPY("eigen.txt","..\a"))"_s, u"_FILECOPY: gebruik .. in het pad niet toegestaan"_s},
        {uR"(_FILECOPY("c:a","a"))"_s, u"_FILECOPY: schijfspecificatie niet toegestaan"_s},
        {uR"(_FILECOPYBACK(" /a","a"))"_s, u"_FILECOPYBACK: alleen relatieve paden toegestaan"_s},
        {uR"(_FILECOPY("deur/geheim.txt",a))"_s,
         u"_FILECOPY: bestand %1deur/geheim.txt bestaat niet"_s.arg(sjabloonmap)},
        {uR"(_METAPATH(sub)_FILECOPY("eigen.txt","deur/nieuw/a"))"_s, u"_FILECOPY"_s + mislukt},
        {uR"(_METAPATH(sub)_FILECOPY("eigen.txt",val))"_s, u"_FILECOPY"_s + mislukt},
        {uR"(_FILECOPY("eigen.txt",a)_FILECOPYBACK("deur\geheim.txt",a))"_s, u"_FILECOPYBACK"_s + mislukt},
        {u"_DELEPATH(\"%1\")"_s.arg(buiten), absoluut.arg(u"_DELEPATH"_s)},
        {u"_DELEPATH"_s, absoluut.arg(u"_DELEPATH"_s)},
        {uR"(_CLEAPATH("_FILEPATH\sub\..\..\..\..\buiten"))"_s, absoluut.arg(u"_CLEAPATH"_s)},
        {uR"(_CLEAPATH("_FILEPATH\deur"))"_s, absoluut.arg(u"_CLEAPATH"_s)},
        {uR"(_DELEPATH("_FILEPATH\sub"))"_s, u""_s},
    };
    for (const auto& [sjabloon, verwacht] : gevallen) {
        EXPECT_EQ(melding(sjabloon), verwacht) << sjabloon.toStdString();
        // Checked after each template and fatal, because once something outside has changed, the
        // later cases would prove nothing.
        ASSERT_EQ(allesIn(buiten), QStringList{u"geheim.txt"_s}) << sjabloon.toStdString();
        ASSERT_EQ(bestand(buiten + u"geheim.txt"_s), u"oud"_s) << sjabloon.toStdString();
    }
}
} // namespace
