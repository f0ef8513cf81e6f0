// How a date is written.
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "platform/buitenwereld.h"
#include "services/clsVertaler.h"
#include "services/nsStringtool.h"

namespace
{
using Vertaling = QString (*)(const QString&);

// Has the shape of Vertaling, so that maakTekst follows one path whether or not the prepositions,
// feasts and weekdays are to be translated.
QString onvertaald(const QString& text)
{
    return text;
}

// The digits are filled in from the back of the buffer, so they need no reversing. The number
// mustn't be negative, and neither it nor the width may go beyond eight digits.
void voegGetalToe(QString& text, int getal, int breedte)
{
    char16_t cijfers[8];
    int begin = 8;
    // The body runs before the test, so 0 still gives "0". Once getal is used up, zeros follow
    // until the width is reached: 65 in width 4 becomes "0065".
    do
        cijfers[--begin] = char16_t(u'0' + getal % 10);
    while ((getal /= 10) > 0 || 8 - begin < breedte);
    text.append(reinterpret_cast<const QChar*>(cijfers + begin), 8 - begin);
}

// The feast day and the weekday of a complete date. A movable feast names its weekday itself, and a feast takes the
// place of what stood in front of the date.
void voegDagnaamToe(QString& text, ClsDatum d, Vertaling vertaal)
{
    // Indexed by eFeestdag, so both must keep the same order. The first two, no feast and New
    // Year's Eve, are empty and leave the text as it was.
    static const QString feesten[] = {QString(),
                                      QString(),
                                      QStringLiteral("nieuwjaarsdag"),
                                      QStringLiteral("Eerste Kerstdag"),
                                      QStringLiteral("Tweede Kerstdag"),
                                      QStringLiteral("paaszondag"),
                                      QStringLiteral("paasmaandag"),
                                      QStringLiteral("Goede vrijdag"),
                                      QStringLiteral("Hemelvaart"),
                                      QStringLiteral("pinksterzondag"),
                                      QStringLiteral("pinkstermaandag")};
    static const QString weekdagen[] = {
        QStringLiteral("zondag"),    QStringLiteral("maandag"), QStringLiteral("dinsdag"), QStringLiteral("woensdag"),
        QStringLiteral("donderdag"), QStringLiteral("vrijdag"), QStringLiteral("zaterdag")};

    const NsDatum::eFeestdag feest = NsDatum::geefFeestdag(d.waarde());
    if (!feesten[feest].isEmpty())
        text = vertaal(feesten[feest]) + QLatin1Char(' ');
    // Hemelvaart goes on to the weekday, since its name holds none, and so do the fixed feasts: 25
    // December 1991 gives "Eerste Kerstdag woensdag".
    if (feest >= NsDatum::fdPaaszondag && feest != NsDatum::fdHemelvaart)
        return;
    // dagVanDeWeek counts from 1 for "zondag", hence the - 1.
    if (d.jaarveld() >= 326)
        text +=
            vertaal(weekdagen[ClsDatum::dagVanDeWeek(d.jaarveld(), d.maandveld(), d.dagveld()) - 1]) + QLatin1Char(' ');
}

void voegWoordenvoorafToe(QString& text, ClsDatum d, bool volledig, Vertaling vertaal)
{
    // The first four are indexed by the accuracy of the date and must keep its order. "op" is for
    // a complete date, which is exact, so a day with "voor" or "na" keeps its own word.
    static const QString voorzetsels[] = {QStringLiteral("in"), QStringLiteral("voor"), QStringLiteral("omstreeks"),
                                          QStringLiteral("na"), QStringLiteral("op")};
    text += vertaal(voorzetsels[volledig ? 4 : d.nauwkeurigheid()]) + QLatin1Char(' ');
}

// Writes day, month and year with a separator between those that say something.
class Delen
{
public:
    // A field of 0 counts as known, so it is written as a zero and not left out.
    Delen(QString& text, ClsDatum d, bool metWoorden, QString scheider)
        : text(text), datum(d), metWoorden(metWoorden), scheider(std::move(scheider)), dagBekend(d.dagveld() <= 31),
          maandBekend(d.maandveld() <= 12)
    {
    }

    // In words a "?" appears only if the field itself holds the question mark. In digits it keeps
    // the place of a missing day when the month is known, as in "?-03-1900", while a year alone
    // stays "1900".
    void dag()
    {
        if (dagBekend)
            getal(datum.dagveld(), metWoorden ? 1 : 2);
        else if (metWoorden ? datum.dagveld() == ClsDatum::dagVraagteken : maandBekend)
            deel(QStringLiteral("?"));
    }
    void maand()
    {
        if (maandBekend && metWoorden)
            deel(NsDatum::maandNaam(datum.maandveld()));
        else if (maandBekend)
            getal(datum.maandveld(), 2);
        else if (metWoorden ? datum.maandveld() == ClsDatum::maandVraagteken : dagBekend)
            deel(QStringLiteral("?"));
    }
    void jaar()
    {
        // "12-05-65" would be taken for 1965, also by whoever types it over.
        const bool metNullen = !metWoorden && !datum.isVoorChristus() && (dagBekend || maandBekend);
        if (datum.jaarveld() < ClsDatum::jaarVraagteken)
            getal(datum.jaarveld(), metNullen && datum.jaarveld() < 100 ? 4 : 1);
        else if (metWoorden ? datum.jaarveld() == ClsDatum::jaarVraagteken : dagBekend || maandBekend)
            deel(QStringLiteral("?"));
    }

private:
    // This goes by eerderDeel and not by an empty text, for the text may already hold a
    // preposition, a sign or a weekday.
    void begin()
    {
        if (eerderDeel)
            text += scheider;
        eerderDeel = true;
    }
    void deel(const QString& inhoud)
    {
        begin();
        text += inhoud;
    }
    void getal(int waarde, int breedte)
    {
        begin();
        voegGetalToe(text, waarde, breedte);
    }

    QString& text;
    ClsDatum datum;
    bool metWoorden;
    QString scheider;
    bool dagBekend, maandBekend, eerderDeel = false;
};

QString maakTekst(ClsDatum d, int modus, bool metWeekdag, Vertaling vertaal)
{
    QString text;
    // With all three fields at 0 the text is empty, whatever the other bits of the date say.
    if (!d.jaarveld() && !d.maandveld() && !d.dagveld())
        return text;

    // The year 0 counts as known here.
    const bool volledig =
        d.jaarveld() < ClsDatum::jaarVraagteken && d.maandOfNul() && d.dagOfNul() && d.nauwkeurigheid() == dnExact;
    const bool metWoorden = modus == dtmWoorden;
    text.reserve(metWoorden ? 40 : 12);
    if (d.twijfel() && modus == dtmCijfers)
        text += QStringLiteral("? ");
    if (metWoorden)
        voegWoordenvoorafToe(text, d, volledig, vertaal);
    else
        text += d.kwalificatieSymbool();
    // The minus comes after the mark of doubt, as in "? -500"; in words " VC" follows the year
    // instead.
    if (d.isVoorChristus() && !metWoorden)
        text += QLatin1Char('-');
    // This has to come after the preposition, which a feast replaces, and before the parts of the
    // date.
    if (metWeekdag && volledig)
        voegDagnaamToe(text, d, vertaal);

    Delen delen(text, d, metWoorden,
                metWoorden            ? QStringLiteral(" ")
                : modus == dtmCijfers ? buitenwereld().datumscheider()
                                      : QString());
    if (modus == dtmJaarMaandDag) {
        delen.jaar();
        delen.maand();
        delen.dag();
    } else {
        delen.dag();
        delen.maand();
        delen.jaar();
    }
    if (metWoorden && d.isVoorChristus())
        text += QStringLiteral(" VC");
    if (metWoorden && d.twijfel())
        text += QLatin1Char('?');
    return text;
}
} // namespace

QString ClsDatum::datumNaarTekst(int modus, bool metWeekdag) const
{
    return maakTekst(*this, modus, metWeekdag, ClsVertaler::vertaal);
}

QString ClsDatum::datumNaarTekstOnvertaald(int modus, bool metWeekdag) const
{
    return maakTekst(*this, modus, metWeekdag, onvertaald);
}

QString ClsDatum::datumNaarHtml() const
{
    return NsStringtool::naarHtml(datumNaarTekst(), 0);
}
