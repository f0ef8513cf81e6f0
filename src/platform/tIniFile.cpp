/*
 * Reads an ini file into sections and lines, answers questions from that copy and records changes
 * to it. Each change is a function that runs at once on the copy and again in UpdateFile, on the
 * file as it is by then, so that what another program wrote in between survives. With a Stand,
 * written values first gather in a group, and a group that only repeats known values leaves the
 * file alone. The destructor writes what is still open.
 */
#include "tIniFile.h"
#include "bestandssysteem.h"
#include "diagnose.h"
#include "nsTekst.h"
#include "stroom.h"
#include "uitzondering.h"

namespace
{
bool isAanhalingsteken(QChar c)
{
    return c == u'"' || c == u'\'';
}

QString zonderAanhaling(const QString& waarde)
{
    // Both ends must have the same mark, and a single mark is no pair.
    if (waarde.size() >= 2 && isAanhalingsteken(waarde.front()) && waarde.front() == waarde.back())
        return waarde.mid(1, waarde.size() - 2);
    return waarde;
}

// A line break inside a value would become a line of its own in the file, so the value ends before
// it.
QString eersteRegel(const QString& text)
{
    const auto einde =
        std::find_if(text.begin(), text.end(), [](QChar c) { return c == u'\n' || c == u'\r' || c == QChar(0); });
    return text.left(einde - text.begin());
}

// Blanks at the ends and quotes around the whole text only survive inside quotes.
QString voorBestand(const QString& text)
{
    const QString waarde = eersteRegel(text);
    // The text "a" with its own quotes is stored with a second pair around it; ReadString takes
    // one pair off and gives the original back.
    return NsTekst::trim(waarde) != waarde || zonderAanhaling(waarde) != waarde ? u'"' + waarde + u'"' : waarde;
}

bool gelijk(const QString& a, const QString& b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

// The first of that name, as the older programs do it; null when there is none.
template <typename Secties> auto zoek(Secties& secties, const QString& naam) -> decltype(&secties.front())
{
    // Section 0 holds the lines before the first heading. It has no name and is never found here.
    for (std::size_t i = 1; i < secties.size(); ++i)
        if (gelijk(secties[i].naam, naam))
            return &secties[i];
    return nullptr;
}

template <typename Secties>
auto zoek(Secties& secties, const QString& naam, const QString& sleutel) -> decltype(&secties.front().regels.front())
{
    // Comments and blank lines have an empty name, so an empty key must not be looked up: it would
    // match them.
    if (auto* sectie = sleutel.isEmpty() ? nullptr : zoek(secties, naam))
        for (auto& regel : sectie->regels)
            if (gelijk(regel.naam, sleutel))
                return &regel;
    return nullptr;
}

template <typename Secties>
void zet(Secties& secties, const QString& naam, const QString& sleutel, const QString& tekst)
{
    // An existing line keeps its place and the spelling of its name; only the text changes.
    if (auto* regel = zoek(secties, naam, sleutel)) {
        regel->tekst = tekst;
        return;
    }
    if (!zoek(secties, naam))
        secties.push_back({naam, u'[' + naam + u']', {}});
    // Before the blank lines that set the next section apart.
    auto& regels = zoek(secties, naam)->regels;
    // Searched again after push_back, which may have moved the sections. After "a=1" and two blank
    // lines, the new key comes directly below "a=1". A key with an empty value has a name and is
    // not passed over.
    auto plaats = regels.end();
    while (plaats != regels.begin() && (plaats - 1)->naam.isEmpty() && NsTekst::trim((plaats - 1)->tekst).isEmpty())
        --plaats;
    regels.insert(plaats, {sleutel, tekst});
}
} // namespace

TIniFile::TIniFile(const QString& bestand, Stand* bekend) : pad(bestand), inhoud(lees(bestand)), bekend(bekend) {}

TIniFile::~TIniFile()
{
    // An exception may not leave a destructor. Whoever must know that writing failed calls
    // UpdateFile beforehand.
    try {
        UpdateFile();
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QStringLiteral("TIniFile"), e);
    }
}

TIniFile::Secties TIniFile::lees(const QString& pad)
{
    // There is always a section 0, so `back` and `front` are valid even for a missing or empty
    // file.
    Secties uit(1);
    if (!Bestandssysteem::bestaat(pad))
        return uit;
    Geheugenstroom stroom;
    stroom.laadUitBestand(pad);
    QByteArrayView bytes = stroom.bytes();
    // Left in place, the mark would stand before the first "[" and hide that heading.
    if (bytes.startsWith("\xEF\xBB\xBF"))
        bytes = bytes.sliced(3);
    // Bytes that are not valid UTF-8 throughout are read as Windows-1252, which accepts every
    // byte.
    const auto utf8 = NsTekst::vanUtf8(bytes);
    const QString text = utf8 ? *utf8 : NsTekst::vanAnsi(bytes);
    for (qsizetype begin = 0; begin < text.size();) {
        const qsizetype gevonden = text.indexOf(u'\n', begin), einde = gevonden < 0 ? text.size() : gevonden;
        QString regel = text.mid(begin, einde - begin);
        begin = einde + 1;
        if (regel.endsWith(u'\r'))
            regel.chop(1);
        const QString kaal = NsTekst::trim(regel);
        // The last "]" closes the name, and what follows it stays in the stored heading line. A
        // line that begins with "=" or ";" gets no name and is kept whole as text.
        const qsizetype is = regel.indexOf(u'='), haak = kaal.lastIndexOf(u']');
        if (kaal.startsWith(u'[') && haak > 0)
            uit.push_back({NsTekst::trim(QStringView(kaal).mid(1, haak - 1)), regel, {}});
        else if (is > 0 && !kaal.startsWith(u';'))
            uit.back().regels.push_back({NsTekst::trim(QStringView(regel).left(is)), regel.mid(is + 1)});
        else
            uit.back().regels.push_back({{}, regel});
    }
    return uit;
}

QByteArray TIniFile::bytes(const Secties& secties)
{
    QString text;
    for (const Sectie& sectie : secties) {
        // Section 0 has no heading to write.
        if (&sectie != &secties.front())
            text += sectie.kop + QStringLiteral("\r\n");
        for (const Regel& regel : sectie.regels)
            text += (regel.naam.isEmpty() ? regel.tekst : regel.naam + u'=' + regel.tekst) + QStringLiteral("\r\n");
    }
    // The old code page where it reads back the same, so that older programs can read the file too.
    const QByteArray ansi = NsTekst::naarAnsi(text);
    // The characters "Ã©" would become C3 A9, which `lees` takes for the UTF-8 form of "é"; such a
    // text is written as UTF-8. Bytes that are no valid UTF-8 cannot be mistaken, so value_or lets
    // them pass.
    return NsTekst::pastInAnsi(text) && NsTekst::vanUtf8(ansi).value_or(text) == text ? ansi : text.toUtf8();
}

QString TIniFile::ReadString(const QString& sectie, const QString& sleutel, const QString& standaard) const
{
    const Regel* regel = zoek(inhoud, sectie, sleutel);
    return regel ? zonderAanhaling(NsTekst::trim(regel->tekst)) : standaard;
}

int TIniFile::ReadInteger(const QString& sectie, const QString& sleutel, int standaard) const
{
    // A missing key and a value that is no number both give the default.
    return NsTekst::strToIntDef(ReadString(sectie, sleutel, {}), standaard);
}

bool TIniFile::ReadBool(const QString& sectie, const QString& sleutel, bool standaard) const
{
    // Every number but 0 is true, also -1; a word such as "true" is no number and gives the
    // default.
    return ReadInteger(sectie, sleutel, standaard) != 0;
}

bool TIniFile::ValueExists(const QString& sectie, const QString& sleutel) const
{
    return zoek(inhoud, sectie, sleutel);
}

bool TIniFile::SectionExists(const QString& sectie) const
{
    return zoek(inhoud, sectie);
}

QStringList TIniFile::ReadSections() const
{
    QStringList uit;
    for (size_t i = 1; i < inhoud.size(); ++i)
        uit << inhoud[i].naam;
    return uit;
}

QStringList TIniFile::ReadSection(const QString& naam) const
{
    QStringList uit;
    if (const Sectie* sectie = zoek(inhoud, naam))
        for (const Regel& regel : sectie->regels)
            if (!regel.naam.isEmpty())
                uit << regel.naam;
    return uit;
}

// The function runs a second time on newly read sections, so it must hold copies of its values and
// look up its section itself, never keep a pointer into `inhoud`.
void TIniFile::wijzig(std::function<void(Secties&)> wijziging)
{
    wijziging(inhoud);
    wijzigingen.push_back(std::move(wijziging));
}

void TIniFile::WriteString(const QString& sectie, const QString& sleutel, const QString& waarde)
{
    // With a Stand the value waits in the group, where a later one for the same key replaces it;
    // until eindeGroep, ReadString still gives the old value.
    groep[{sectie, sleutel}] = voorBestand(waarde);
    if (!bekend)
        eindeGroep();
}

void TIniFile::eindeGroep()
{
    const auto isBekend = [this](const auto& regel) {
        const auto vorige = bekend->find(regel.first);
        return vorige != bekend->end() && vorige->second == regel.second &&
               ValueExists(regel.first.first, regel.first.second);
    };
    // Suppose a=1 and b=2 are known and another program has made b=3. Writing a=1 and b=2 again
    // leaves that 3; writing a=5 and b=2 is a real change, and then the whole group goes to the
    // file, b=2 included.
    const bool blijft = bekend && std::all_of(groep.begin(), groep.end(), isBekend);
    for (const auto& [plaats, tekst] : std::exchange(groep, {})) {
        const auto& [sectie, sleutel] = plaats;
        const Regel* bestaand = zoek(inhoud, sectie, sleutel);
        // Compared with the raw text after "=", so "a= 5" counts as different from 5 and is
        // rewritten as "a=5".
        if (!blijft && (!bestaand || bestaand->tekst != tekst))
            wijzig([sectie = sectie, sleutel = sleutel, tekst = tekst](Secties& secties) {
                zet(secties, sectie, sleutel, tekst);
            });
        if (bekend)
            geschreven[plaats] = tekst;
    }
}

// Makes the values written so far the known ones without writing the file: every waiting change is
// dropped, deletions too. Needs a Stand, whose old content is replaced as a whole.
void TIniFile::isAlsGelezen()
{
    eindeGroep();
    wijzigingen.clear();
    *bekend = std::exchange(geschreven, {});
}

void TIniFile::WriteInteger(const QString& sectie, const QString& sleutel, int waarde)
{
    WriteString(sectie, sleutel, QString::number(waarde));
}

void TIniFile::WriteBool(const QString& sectie, const QString& sleutel, bool waarde)
{
    WriteString(sectie, sleutel, waarde ? QStringLiteral("1") : QStringLiteral("0"));
}

void TIniFile::DeleteKey(const QString& sectie, const QString& sleutel)
{
    if (ValueExists(sectie, sleutel))
        wijzig([=](Secties& secties) {
            // Removes every line of that name, but only in the first section with the given name;
            // EraseSection removes all sections of its name.
            if (Sectie* s = zoek(secties, sectie))
                std::erase_if(s->regels, [&](const Regel& r) { return gelijk(r.naam, sleutel); });
        });
}

void TIniFile::EraseSection(const QString& naam)
{
    if (SectionExists(naam))
        wijzig([=](Secties& secties) {
            // Starts after section 0, which must stay for the other functions to work.
            secties.erase(std::remove_if(secties.begin() + 1, secties.end(),
                                         [&](const Sectie& s) { return gelijk(s.naam, naam); }),
                          secties.end());
        });
}

void TIniFile::UpdateFile()
{
    eindeGroep();
    // The values become known only once the file has been written or needed no change. Without a
    // Stand `geschreven` is empty, so `bekend` is not touched.
    const auto onthoud = [this, nieuw = std::exchange(geschreven, {})] { // not what the disk refuses
        for (const auto& [plaats, tekst] : nieuw)
            (*bekend)[plaats] = tekst;
    };
    if (wijzigingen.empty())
        return onthoud();
    // Taken out before anything can raise, so that the destructor does not try the same changes
    // again.
    const auto klaar = std::move(wijzigingen); // also when it fails: the caller has been told
    wijzigingen.clear();
    if (Bestandssysteem::attributen(pad) != Bestandssysteem::ontbreekt &&
        (Bestandssysteem::attributen(pad) & Bestandssysteem::alleenLezen))
        throw EBestandsfout(QStringLiteral("Kan niet schrijven naar %1 (alleen-lezen)").arg(pad));
    Bestandssysteem::vervangBestand(pad, [&](Bestandsstroom& uit) {
        // The copy is read anew and the changes are repeated in their order: a key written and
        // then deleted ends up deleted.
        inhoud = lees(pad);
        for (const auto& wijziging : klaar)
            wijziging(inhoud);
        const QByteArray nieuw = bytes(inhoud);
        uit.schrijfPrecies(nieuw.constData(), nieuw.size());
    });
    onthoud();
}
