// The names, events and dates that describe one person in a request.
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "dates/nsDatum.h"
#include "online/clsMyHeritageMatchApi.h"
#include "online/libjson.h"
#include "platform/nsTekst.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
// A prefix that was typed behind the first names belongs to the surname.
void verplaatsTussenvoegsel(ClsMyHeritageMatchApiNamesRecord& namen, const QString& woord)
{
    // The space put before both texts makes the word match only as a whole: "Jan van" ends in "
    // van", but "Jovan" does not. Case is ignored, so "Jan Van" matches as well.
    if (!(u' ' + namen.voornaam).endsWith(u' ' + woord, Qt::CaseInsensitive))
        return;
    // The prefix is copied out before the next line cuts it off, and it keeps the case in which it
    // was typed. With the word "van", first name "Jan van" and surname "Berg" become "Jan" and
    // "van Berg".
    namen.achternaam = namen.voornaam.right(woord.size()) + u' ' + namen.achternaam;
    namen.voornaam = NsTekst::trim(namen.voornaam.chopped(woord.size()));
}

QString openbareTekst(const QString& text)
{
    // The texts that gebeurtenisVan, gebeurtenissenJson and vulNamen take from the tree pass
    // through here, so the setting for secret text decides in one place what a request shows.
    // Trimming comes last, because replacing the macros can leave spaces at the ends.
    return NsTekst::trim(
        vervangPadMacros(text, PreferencesReportText.PublishSecretText ? markeringenTonen : markeringenWeg));
}

QString openbareTekst(const ClsTekstlijst& lijst, std::uint32_t id)
{
    return openbareTekst(lijst.leesTekst(id));
}
} // namespace

bool ClsMyHeritageMatchApiNamesRecord::heeftAchternaam() const
{
    // A father's or husband's surname is enough, so a woman whose own surname is unknown still
    // counts as having one.
    return !achternaam.isEmpty() || !achternaamVader.isEmpty() || !achternamenEchtgenoten.isEmpty();
}

QString ClsMyHeritageMatchApiNamesRecord::json() const
{
    const auto paar = [](QStringView sleutel, const QString& naam) {
        // An empty name gives no pair at all. A pair that is written ends in a comma, so the
        // caller must put another member behind the result; persoonJson does that with is_alive.
        return naam.isEmpty() ? QString() : JsonStringPair(sleutel, naam, true);
    };
    return paar(u"first_name", voornaam) + paar(u"last_name", achternaam) + paar(u"father_last_name", achternaamVader) +
           paar(u"husband_last_name", achternamenEchtgenoten) + paar(u"nick_name", roepnaam);
}

QString ClsMyHeritageMatchApi::volledigeAchternaam(const ClsPersoon& persoon) const
{
    const QString tussenvoegsel = openbareTekst(boom.tussenvoegsels, persoon.geefTussenvoegselId());
    const QString achternaam = openbareTekst(boom.achternamen, persoon.achternaamGet());
    // Prefix and surname are filtered separately, so a prefix that comes out empty leaves no space
    // in front of the surname.
    return tussenvoegsel.isEmpty() ? achternaam : tussenvoegsel + u' ' + achternaam;
}

ClsMyHeritageMatchApiNamesRecord ClsMyHeritageMatchApi::vulNamen(const ClsPersoon& persoon)
{
    ClsMyHeritageMatchApiNamesRecord namen;
    namen.achternaam = volledigeAchternaam(persoon);
    namen.voornaam = openbareTekst(boom.voornamen, persoon.voornaamGet());
    namen.roepnaam = openbareTekst(boom.voornamen, persoon.roepnaamGet());
    const ClsPersoon vader = boom.geefPersoon(boom.geefBiologischeVader(persoon.idGet()));
    // The father's surname is left out when it has the same number in the surname list as the
    // person's own, as it would add nothing; prefixes are not compared. The call of noem stands
    // last because it also remembers the father as somebody the request mentions.
    if (vader.achternaamGet() && vader.achternaamGet() != persoon.achternaamGet() && noem(vader.idGet()))
        namen.achternaamVader = volledigeAchternaam(vader);
    // Only a woman gets the surnames of her partners, as one text with commas, such as "Jansen,de
    // Vries". A partner without a surname, or one whom noem refuses, is skipped.
    if (persoon.geslachtGet() == gsVrouw) {
        ClsPersoonKoppelingen partners;
        boom.zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), partners);
        QStringList echtgenoten;
        for (const ClsPersoonKoppeling& partner : partners)
            if (partner.persoon.achternaamGet() && noem(partner.persoon.idGet()))
                echtgenoten += volledigeAchternaam(partner.persoon);
        namen.achternamenEchtgenoten = echtgenoten.join(u',');
    }
    // A first name ending in "van der" is untouched by the first call, since its last word is
    // "der", and the second call then moves both words together. This comes after the surname is
    // filled, as the prefix is put in front of it.
    verplaatsTussenvoegsel(namen, u"van"_s);
    verplaatsTussenvoegsel(namen, u"van der"_s);
    return namen;
}

QString ClsMyHeritageMatchApi::datumTekst(std::uint32_t waarde)
{
    static const QStringList maanden = u"JAN FEB MAR APR MAY JUN JUL AUG SEP OCT NOV DEC"_s.split(u' ');
    static const QStringList voorvoegsels = {QString(), u"BEF "_s, u"ABT "_s, u"AFT "_s};
    const ClsDatum datum(waarde);
    // Without a year nothing is written, even when a month or day is known.
    if (datum.jaartal() == 0)
        return {};
    // The text grows from back to front: "1850", then "MAY 1850", then "12 MAY 1850". The accuracy
    // and the era come last, giving for instance "ABT 12 MAY 1850" or "44 BC".
    QString text = QString::number(datum.jaartal());
    if (const int maand = datum.maandOfNul()) {
        text.prepend(maanden[maand - 1] + u' ');
        const int dag = datum.dagOfNul();
        // A day that the month does not have is dropped while the month stays: 31 April 1900
        // becomes "APR 1900". A day without a month never gets here.
        if (dag && dag <= NsDatum::dagenInMaand(maand, datum.jaartal(), datum.isVoorChristus()))
            text.prepend(QString::number(dag) + u' ');
    }
    // The accuracy is the index in the list of prefixes, so it must stay between 0 and 3.
    return voorvoegsels[datum.nauwkeurigheid()] + text + (datum.isVoorChristus() ? u" BC"_s : QString());
}

// Without a type for a kind of fact that is not sent.
ClsMyHeritageMatchApiEventRecord ClsMyHeritageMatchApi::gebeurtenisVan(const ClsFeitRecord& feit) const
{
    const auto met = [&](const QString& type, const QString& kop, std::uint32_t plaats) {
        return ClsMyHeritageMatchApiEventRecord{type, feit.begindatum, plaats, kop, feit.einddatum};
    };
    switch (feit.soort) {
    case fsAdres: {
        QStringList adres = {openbareTekst(boom.straten, feit.waarde), openbareTekst(feit.postcodeGet()),
                             openbareTekst(boom.plaatsen, feit.plaats), openbareTekst(boom.landen, feit.land)};
        // Parts that are not filled in go out first, so a street and a town without a postcode are
        // joined by one comma. The town is already in this text, which is why the event gets 0 as
        // its place.
        adres.removeAll(QString());
        return met(u"RESI"_s, adres.join(u", "_s), 0);
    }
    case fsBeroep:
        return met(u"OCCU"_s, openbareTekst(boom.beroepen, feit.beroep), feit.plaats);
    case fsReligie:
        return met(u"RELI"_s, openbareTekst(boom.religies, feit.religie), feit.plaats);
    case fsHeerlijkheid:
        return met(u"PROP"_s, openbareTekst(boom.heerlijkheden, feit.waarde), feit.plaats);
    case fsOpleiding:
        return met(u"EDUC"_s, openbareTekst(boom.opleidingen, feit.waarde), feit.plaats);
    default:
        // The empty type makes gebeurtenissenJson skip the record.
        return {};
    }
}

ClsMyHeritageMatchApi::Gebeurtenissen ClsMyHeritageMatchApi::gebeurtenissenVan(const ClsPersoon& p,
                                                                               bool metFeiten) const
{
    // The kind of funeral is the index: 0 gives "CREM", 1 gives "BURI". For a number outside the
    // list, value() returns an empty text, and the event is then not sent.
    static const QStringList lijkbezorging = {u"CREM"_s, u"BURI"_s, u"Science"_s, u"Missing"_s, u"Unknown"_s};
    Gebeurtenissen lijst = {
        {u"BIRT"_s, p.geboortedatumGet(), p.geboorteplaatsGet()},
        {u"BAPT"_s, p.doopdatumGet(), p.doopplaatsGet()},
        {u"DEAT"_s, p.overlijdensdatumGet(), p.overlijdensplaatsGet()},
        {lijkbezorging.value(p.begrafenistypeGet()), p.begrafenisdatumGet(), p.begrafenisplaatsGet()}};
    std::vector<ClsFeitRecord> feiten;
    // Facts are read only when asked for; persoonJson does that for the proband alone, so
    // relatives are described by these four events.
    if (metFeiten)
        boom.leesFeiten(p.idGet(), itemPersoon, feiten, -1, true);
    for (const ClsFeitRecord& feit : feiten)
        lijst.push_back(gebeurtenisVan(feit));
    return lijst;
}

ClsMyHeritageMatchApi::Gebeurtenissen ClsMyHeritageMatchApi::gebeurtenissenVan(const ClsRelatieRecord& relatie)
{
    static const QStringList vormen = {u"MARR"_s, u"Registered partnership"_s, u"Live together"_s, u"Partners"_s,
                                       u"No partners"_s};
    Gebeurtenissen lijst;
    if (relatie.vorm == rvHuwelijk)
        lijst.push_back({u"MARL"_s, relatie.ondertrouwDatum, relatie.ondertrouwPlaats});
    lijst.push_back({vormen.value(relatie.vorm), relatie.burgerlijkDatum, relatie.burgerlijkPlaats});
    // This relies on the order of the enumeration: only the forms before rvGeenRelatie get a
    // divorce.
    if (relatie.vorm < rvGeenRelatie)
        lijst.push_back({u"DIV"_s, relatie.scheidingDatum, relatie.scheidingPlaats});
    return lijst;
}

// Begins with a comma; empty when no event says anything.
QString ClsMyHeritageMatchApi::gebeurtenissenJson(QStringView sleutel, const Gebeurtenissen& lijst) const
{
    QStringList objecten;
    for (const ClsMyHeritageMatchApiEventRecord& gebeurtenis : lijst) {
        QStringList leden;
        // An event with only an end date still gets a date member, so it is not dropped below for
        // having nothing to say.
        if (gebeurtenis.datum || gebeurtenis.einddatum)
            leden += JsonStringPair(u"date", datumTekst(gebeurtenis.datum), false);
        if (gebeurtenis.plaats)
            leden += JsonStringPair(u"place", openbareTekst(boom.plaatsen, gebeurtenis.plaats), false);
        if (!gebeurtenis.kop.isEmpty())
            leden += JsonStringPair(u"header", gebeurtenis.kop, false);
        // The lists above are filled without looking whether anything is known. A birth without
        // date and place has no members by now and disappears here, as does an event without a
        // type.
        if (!gebeurtenis.type.isEmpty() && !leden.isEmpty())
            objecten += JsonObjectBegin() + JsonStringPair(u"event_type", gebeurtenis.type, true) + leden.join(u',') +
                        JsonObjectEnd(false);
    }
    return objecten.isEmpty() ? QString() : u',' + JsonArrayBegin(sleutel) + objecten.join(u',') + JsonArrayEnd(false);
}
