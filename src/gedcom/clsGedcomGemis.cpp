/*
 * Collects the lines that find no place in the tree and tells the user about them. verwerkOnbekend
 * takes such a line with all that stands below it, keeps notes and sources among them as text, and
 * hands the rest to meldOnbekend. That counts the cases in `gemist` by context and tag, with the
 * name of the record (wie) and a short value (leesWaarde). meldGemis makes one message of each
 * entry in `gemist`, so it belongs after the reading of the records. With the option
 * `onbekendInNotitie` the lines are also written to the note.
 */
#include "clsGedcom.h"

using namespace Qt::StringLiterals;

// Lines that the tree has no place for. The user must be able to look up whom they concern, and what they said.

namespace
{
// The words serve both for the tag that was missed and for the context it stood in. A tag without
// a row, such as gtFAM or gtINDI, gives an empty word; meldGemis then shows the bare tag, or
// leaves the context out.
const std::pair<eGedcomTag, QStringView> woorden[] = {{gtADDR, u"adres"},
                                                      {gtADOP, u"adoptie"},
                                                      {gtAGE, u"leeftijd"},
                                                      {gtAGNC, u"instantie"},
                                                      {gtANUL, u"nietigverklaring"},
                                                      {gtASSO, u"band met een bekende, wiens naam in de notitie staat"},
                                                      {gtBAPL, u"doop in de tempel"},
                                                      {gtBAPM, u"doop"},
                                                      {gtBIRT, u"geboorte"},
                                                      {gtBURI, u"begrafenis"},
                                                      {gtCAST, u"stand"},
                                                      {gtCAUS, u"oorzaak"},
                                                      {gtCENS, u"volkstelling"},
                                                      {gtCHIL, u"kind"},
                                                      {gtCHR, u"doop"},
                                                      {gtCONF, u"vormsel of belijdenis"},
                                                      {gtDATE, u"datum"},
                                                      {gtDEAT, u"overlijden"},
                                                      {gtDSCR, u"uiterlijk"},
                                                      {gtEDUC, u"opleiding"},
                                                      {gtENGA, u"verloving"},
                                                      {gtEVEN, u"gebeurtenis"},
                                                      {gtFACT, u"feit"},
                                                      {gtFAMC, u"gezin van de ouders"},
                                                      {gtFCOM, u"eerste communie"},
                                                      {gtGRAD, u"diploma"},
                                                      {gtHUSB, u"partner"},
                                                      {gtIDNO, u"nummer"},
                                                      {gtMARC, u"huwelijkscontract"},
                                                      {gtMARS, u"huwelijkse voorwaarden"},
                                                      {gtNATI, u"nationaliteit"},
                                                      {gtNCHI, u"aantal kinderen"},
                                                      {gtNMR, u"aantal huwelijken"},
                                                      {gtNOTE, u"notitie"},
                                                      {gtOBJE, u"materiaal"},
                                                      {gtOCCU, u"beroep"},
                                                      {gtORDN, u"wijding"},
                                                      {gtPEDI, u"soort kind"},
                                                      {gtPHON, u"telefoon"},
                                                      {gtPLAC, u"plaats"},
                                                      {gtPROB, u"boedelbeschrijving"},
                                                      {gtPROP, u"bezit"},
                                                      {gtREFN, u"code"},
                                                      {gtRELI, u"religie"},
                                                      {gtREPO, u"archief"},
                                                      {gtRESI, u"adres"},
                                                      {gtRETI, u"pensioen"},
                                                      {gtSOUR, u"bron"},
                                                      {gtTITL, u"titel"},
                                                      {gtTYPE, u"soort"},
                                                      {gtWIFE, u"partner"},
                                                      {gtWILL, u"testament"},
                                                      {gtWITN, u"getuige"}};

QString woordVoor(eGedcomTag tag)
{
    const auto* rij = std::ranges::find(woorden, tag, &std::pair<eGedcomTag, QStringView>::first);
    return rij == std::end(woorden) ? QString() : rij->second.toString();
}
} // namespace

// By the first name of the record; a family is known by its partners.
QString ClsGedcom::wie(std::uint32_t kop) const
{
    // Both slashes are looked up before either is replaced. In "Jan /v/d Berg/" the first and the
    // last become spaces and the one in between stays: "Jan v/d Berg". With one slash both
    // searches give the same place, with none they give -1.
    const auto naam = [this](std::uint32_t persoon) {
        QString text = waardeVan(persoon, gtNAME).toString();
        for (const qsizetype streep : {text.indexOf(u'/'), text.lastIndexOf(u'/')}) // not that of "v/d Berg"
            if (streep >= 0)
                text[streep] = u' ';
        return text.simplified();
    };
    QStringList namen{naam(kop)};
    // A partner whose pointer leads to no known record adds no name.
    for (const eGedcomTag tag : {gtHUSB, gtWIFE})
        if (const auto partner = xreferences().constFind(waardeVan(kop, tag)); partner != xreferences().constEnd())
            namen << naam(partner->regel);
    // A record without a name, as a family is, gives an empty text. Left in the list, it would
    // make the result begin with a loose "en".
    namen.removeAll(QString());
    return namen.isEmpty() ? u"iemand zonder naam"_s : namen.join(u" en "_s);
}

// What the current line says. When it points at a person, that is his name.
QString ClsGedcom::leesWaarde() const
{
    const auto record = xreferences().constFind(regel().wijzer);
    // A pointer to no known record is given as it stands, behind the value. A line without a
    // pointer gives just its value.
    if (regel().wijzer.isEmpty() || record == xreferences().constEnd())
        return regel().waarde + regel().wijzer.toString();
    // For other kinds of record the pointer itself is shown, since wie works from a name or from
    // partners.
    const bool isIemand = record->soort == gtIndirecord || record->soort == gtFamrecord;
    return isIemand ? wie(record->regel) : regel().wijzer.toString();
}

void ClsGedcom::meldGemis()
{
    // The key holds the tag as text, so that tags the list does not know still have entries of
    // their own. zoek is only needed to find the word.
    for (const auto& [soort, gemis] : gemist) {
        const auto& [context, tag] = soort;
        const QString woord = woordVoor(ClsGedcomTagList::zoek(tag)), waarvan = woordVoor(context);
        QString melding = opties.onbekendInNotitie ? u"In de notitie gezet: "_s : u"Niet overgenomen: "_s;
        melding += woord.isEmpty() ? tag : woord + u" ("_s + tag + u')';
        if (!waarvan.isEmpty())
            melding += u" bij "_s + waarvan;
        // The names and values are joined on after arg has done its work, so a "%1" inside them is
        // not filled in.
        melding += u", %1 keer: "_s.arg(gemis.aantal) + gemis.gevallen.join(u"; "_s);
        // Beyond the limit in meldOnbekend cases are counted but no longer kept, so the count can
        // be higher than the list is long.
        if (gemis.aantal > gemis.gevallen.size())
            melding += u"; en anderen"_s;
        // The flag is true when the lines were left out, and false when the note has them.
        log(melding, !opties.onbekendInNotitie);
    }
}

// `hoofdregel`: what this answered for the line that the current one belongs to. They are one case.
ClsGedcom::Gemis* ClsGedcom::meldOnbekend(QString& notitie, eGedcomTag context, Gemis* hoofdregel)
{
    // These limits hold for the message only. The note gets the whole value, and gets it before
    // the count is tested.
    constexpr qsizetype meesteGevallen = 200, langsteWaarde = 60;
    const QString waarde = leesWaarde();
    if (opties.onbekendInNotitie)
        voegRegelToe(notitie, regel().tagtekst.toString() + u' ' + waarde);
    // A line below another is booked on the entry of that line and adds nothing to the count: an
    // unknown tag with three lines under it is one case.
    Gemis& gemis = hoofdregel ? *hoofdregel : gemist[{context, regel().tagtekst.toString()}];
    gemis.aantal += !hoofdregel;
    // From the 201st case on only the count grows. The lines below such a case return here too;
    // otherwise back() would add them to the 200th case, which is not theirs.
    if (gemis.aantal > meesteGevallen)
        return &gemis;
    const QString plaats = u"regel %1"_s.arg(regel().regelnummer), kort = waarde.left(langsteWaarde).simplified();
    // A main line opens a case, such as "Jan Berg: Utrecht (regel 12)", or "Jan Berg: regel 12"
    // when it has no value. A line below it adds ", 1900 (regel 13)", and nothing when it is
    // empty.
    if (!hoofdregel)
        gemis.gevallen << wie(recordkop) + u": "_s + (kort.isEmpty() ? plaats : kort + u" ("_s + plaats + u')');
    else if (!kort.isEmpty())
        gemis.gevallen.back() += u", "_s + kort + u" ("_s + plaats + u')';
    return &gemis;
}

void ClsGedcom::verwerkOnbekend(QString& notitie, eGedcomTag context)
{
    // Notes and sources are understood under whatever tag they stand, so they become text and are
    // not reported. False means that the line still has to be dealt with.
    const auto verwerk = [&] {
        if (regel().tag == gtNOTE)
            voegRegelToe(notitie, leesNotitie());
        else if (regel().tag == gtSOUR)
            voegRegelToe(notitie, leesBron());
        else
            return false;
        return true;
    };
    if (verwerk())
        return;
    const std::uint32_t niveau = regel().niveau;
    // The entry is kept for the lines below, however deep they stand, so that they join this case
    // and its context.
    Gemis* const hoofdregel = meldOnbekend(notitie, context);
    while (volgendeOnder(niveau))
        if (!verwerk())
            meldOnbekend(notitie, context, hoofdregel);
}
