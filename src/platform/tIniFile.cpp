#include "tIniFile.h"
#include "bestandssysteem.h"
#include "nsTekst.h"
#include "stroom.h"
#include "uitzondering.h"

namespace
{
bool isAanhalingsteken(QChar c) { return c == u'"' || c == u'\''; }

QString zonderAanhaling(const QString& waarde)
{
    if (waarde.size() >= 2 && isAanhalingsteken(waarde.front()) && waarde.front() == waarde.back())
        return waarde.mid(1, waarde.size() - 2);
    return waarde;
}

// Blanks at the ends and quotes around the whole text only survive inside quotes.
QString voorBestand(QString waarde)
{
    for (qsizetype i = 0; i < waarde.size(); ++i)
        if (waarde[i] == u'\n' || waarde[i] == u'\r' || waarde[i] == QChar(0)) {
            waarde.truncate(i);
            break;
        }
    if (NsTekst::trim(waarde) != waarde || zonderAanhaling(waarde) != waarde)
        return u'"' + waarde + u'"';
    return waarde;
}
} // namespace

TIniFile::TIniFile(const QString& bestand) : pad(bestand)
{
    if (!Bestandssysteem::bestaat(pad))
        return;
    Geheugenstroom inhoud;
    inhoud.laadUitBestand(pad);
    QByteArrayView bytes = inhoud.bytes();
    if (bytes.startsWith("\xEF\xBB\xBF"))
        bytes = bytes.sliced(3);
    const QString text = NsTekst::vanUtf8(bytes).value_or(QString());
    const QString geheel = text.isEmpty() && !bytes.isEmpty() ? NsTekst::vanAnsi(bytes) : text;
    QStringList delen = geheel.split(u'\n');
    if (delen.last().isEmpty())
        delen.removeLast();
    for (QString& deel : delen) {
        if (deel.endsWith(u'\r'))
            deel.chop(1);
        Regel regel;
        regel.tekst = deel;
        const QString kaal = NsTekst::trim(deel);
        const qsizetype is = deel.indexOf(u'=');
        if (kaal.startsWith(u'[') && kaal.contains(u']')) {
            regel.soort = Regel::sectie;
            regel.naam = NsTekst::trim(QStringView(kaal).mid(1, kaal.lastIndexOf(u']') - 1));
        } else if (is > 0 && !kaal.startsWith(u';')) {
            regel.soort = Regel::sleutel;
            regel.naam = NsTekst::trim(QStringView(deel).left(is));
            regel.tekst = deel.mid(is + 1);
        }
        regels.push_back(std::move(regel));
    }
}

TIniFile::~TIniFile() = default;

qsizetype TIniFile::zoekSectie(const QString& naam) const
{
    for (size_t i = 0; i < regels.size(); ++i)
        if (regels[i].soort == Regel::sectie && regels[i].naam.compare(naam, Qt::CaseInsensitive) == 0)
            return qsizetype(i);
    return -1;
}

qsizetype TIniFile::zoekSleutel(const QString& sectie, const QString& sleutel) const
{
    const qsizetype begin = zoekSectie(sectie);
    if (begin < 0)
        return -1;
    for (size_t i = size_t(begin) + 1; i < regels.size() && regels[i].soort != Regel::sectie; ++i)
        if (regels[i].soort == Regel::sleutel && regels[i].naam.compare(sleutel, Qt::CaseInsensitive) == 0)
            return qsizetype(i);
    return -1;
}

QString TIniFile::ReadString(const QString& sectie, const QString& sleutel, const QString& standaard) const
{
    const qsizetype i = zoekSleutel(sectie, sleutel);
    return i < 0 ? standaard : zonderAanhaling(NsTekst::trim(regels[size_t(i)].tekst));
}

int TIniFile::ReadInteger(const QString& sectie, const QString& sleutel, int standaard) const
{
    return NsTekst::strToIntDef(ReadString(sectie, sleutel, {}), standaard);
}

bool TIniFile::ReadBool(const QString& sectie, const QString& sleutel, bool standaard) const
{
    return ReadInteger(sectie, sleutel, standaard) != 0;
}

bool TIniFile::ValueExists(const QString& sectie, const QString& sleutel) const
{
    return zoekSleutel(sectie, sleutel) >= 0;
}

bool TIniFile::SectionExists(const QString& sectie) const { return zoekSectie(sectie) >= 0; }

QStringList TIniFile::ReadSections() const
{
    QStringList uit;
    for (const Regel& regel : regels)
        if (regel.soort == Regel::sectie)
            uit << regel.naam;
    return uit;
}

QStringList TIniFile::ReadSection(const QString& sectie) const
{
    QStringList uit;
    const qsizetype begin = zoekSectie(sectie);
    for (size_t i = size_t(begin) + 1; begin >= 0 && i < regels.size() && regels[i].soort != Regel::sectie; ++i)
        if (regels[i].soort == Regel::sleutel)
            uit << regels[i].naam;
    return uit;
}

void TIniFile::WriteString(const QString& sectie, const QString& sleutel, const QString& waarde)
{
    const QString nieuw = voorBestand(waarde);
    const qsizetype i = zoekSleutel(sectie, sleutel);
    if (i >= 0) {
        if (regels[size_t(i)].tekst != nieuw) {
            regels[size_t(i)].tekst = nieuw;
            gewijzigd = true;
        }
        return;
    }
    gewijzigd = true;
    qsizetype plaats = zoekSectie(sectie);
    if (plaats < 0) {
        regels.push_back({Regel::sectie, sectie, u'[' + sectie + u']'});
        plaats = qsizetype(regels.size()) - 1;
    }
    // Behind the section's last key, before the blank lines that set the next section apart.
    size_t einde = size_t(plaats) + 1;
    for (size_t j = einde; j < regels.size() && regels[j].soort != Regel::sectie; ++j)
        if (!NsTekst::trim(regels[j].tekst).isEmpty() || regels[j].soort == Regel::sleutel)
            einde = j + 1;
    regels.insert(regels.begin() + qsizetype(einde), {Regel::sleutel, sleutel, nieuw});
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
    const qsizetype i = zoekSleutel(sectie, sleutel);
    if (i >= 0) {
        regels.erase(regels.begin() + i);
        gewijzigd = true;
    }
}

void TIniFile::EraseSection(const QString& sectie)
{
    const qsizetype begin = zoekSectie(sectie);
    if (begin < 0)
        return;
    auto einde = regels.begin() + begin + 1;
    while (einde != regels.end() && einde->soort != Regel::sectie)
        ++einde;
    regels.erase(regels.begin() + begin, einde);
    gewijzigd = true;
}

void TIniFile::UpdateFile()
{
    if (!gewijzigd)
        return;
    QString geheel;
    for (const Regel& regel : regels)
        geheel += (regel.soort == Regel::sleutel ? regel.naam + u'=' + regel.tekst : regel.tekst) + QStringLiteral("\r\n");
    // The old code page where it reads back the same, so that older programs can read the file too.
    QByteArray bytes = NsTekst::naarAnsi(geheel);
    if (!NsTekst::pastInAnsi(geheel) || NsTekst::vanUtf8(bytes).value_or(geheel) != geheel)
        bytes = geheel.toUtf8();
    Bestandssysteem::vervangBestand(pad, bytes);
    gewijzigd = false;
}
