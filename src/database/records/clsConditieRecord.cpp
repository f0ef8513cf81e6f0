/*
 * Turns the contents of a search condition into text that people can read. The value of a
 * condition lives in an array of fixed length, which is read and filled through a pair of methods.
 * The choice of persons is a set of options, from which omschrijving builds one translated phrase:
 * a main choice, then what is included with it.
 */
#include "database/records/clsConditieRecord.h"
#include "platform/nsTekst.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

QString ClsConditieData::waardeTekst() const
{
    return NsTekst::vanTekens(tekst, maximumTekst);
}

void ClsConditieData::waardeTekstSet(const QString& text)
{
    // Clears the whole array first; otherwise "Jan" written over "Jansen" would keep the old tail.
    std::fill(std::begin(tekst), std::end(tekst), u'\0');
    // Longer text is cut off without notice, counted in UTF-16 units.
    std::copy_n(reinterpret_cast<const char16_t*>(text.utf16()), std::min<qsizetype>(text.size(), maximumTekst), tekst);
}

QString ClsConditiePersoon::omschrijving() const
{
    struct Woord {
        Keuze keuze;
        QStringView woord;
    };
    // The order decides: the loop below stops at the first choice that is set, so only one of
    // these is ever named.
    static constexpr Woord hoofdkeuzes[] = {{persoon, u"persoon"},
                                            {voorgeslacht, u"voorgeslacht"},
                                            {voorEnNageslacht, u"voor- en nageslacht"},
                                            {nageslacht, u"nageslacht"},
                                            {stamreeks, u"stamreeks"},
                                            {matrilineaireReeks, u"matrilineaire reeks"},
                                            {genealogie, u"genealogie"},
                                            {nageslachtVrouwelijkeLijn, u"nageslacht vrouwelijke lijn"},
                                            {verwanten, u"verwanten"}};
    // Each with what it takes along in its turn.
    static constexpr struct {
        Woord zelf;
        // Unused places hold an empty word, by which the loop below recognizes and skips them.
        Woord plus[2];
    } toevoegingen[] = {
        {{ouders, u"ouders"}, {}},
        {{broersEnZusters, u"broers en zusters"},
         {{broersPlusPartners, u"plus partners"}, {broersOudersVanPartners, u"ouders van partners"}}},
        {{partners, u"partners"}, {{partnersPlusOuders, u"plus ouders"}}},
        {{kinderen, u"kinderen"},
         {{kinderenPlusPartners, u"plus partners"}, {kinderenOudersVanPartners, u"ouders van partners"}}},
        {{getuigen, u"getuigen"}, {}},
        {{koppelingenVanGekoppelden, u"koppelingen van gekoppelde personen"}, {}}};

    const auto vertaald = [](const Woord& woord) { return ClsVertaler::vertaal(woord.woord.toString()); };
    QString text;
    for (const Woord& keuze : hoofdkeuzes) {
        if (!heeft(keuze.keuze))
            continue;
        text = vertaald(keuze);
        // Only this choice has a degree: with graad 3 it reads "verwanten graad 3" before
        // translation.
        if (keuze.keuze == verwanten)
            text += ClsVertaler::vertaal(u" graad "_s) + QString::number(graad);
        break;
    }
    QStringList erbij;
    for (const auto& toevoeging : toevoegingen) {
        // Extras are looked at only when the addition itself is set; broersPlusPartners without
        // broersEnZusters is not mentioned.
        if (!heeft(toevoeging.zelf.keuze))
            continue;
        QStringList plus;
        for (const Woord& woord : toevoeging.plus)
            if (!woord.woord.isEmpty() && heeft(woord.keuze))
                plus << vertaald(woord);
        erbij << vertaald(toevoeging.zelf) + (plus.isEmpty() ? QString() : u" ("_s + plus.join(u", "_s) + u')');
    }
    // Descendants with partners, their parents and children give "nageslacht inclusief partners
    // (plus ouders), kinderen".
    return erbij.isEmpty() ? text : text + u' ' + ClsVertaler::vertaal(u"inclusief"_s) + u' ' + erbij.join(u", "_s);
}
