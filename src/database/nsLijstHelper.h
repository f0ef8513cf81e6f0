#pragma once
#include <QString>

class ClsPersoon;
class ClsPersoonRecord;
struct ClsKoppelingRecord;

// The small pictures of the lists, which lists/vensters/lijstbeelden.h draws.
enum eLijstbeeld : int {
    lbGeen = -1,
    lbBetrouwbaarheid = 0, // plus an eBetrouwbaarheid
    lbGeslacht = 4,        // plus an eGeslacht
    lbNotitie = 7,
    lbMateriaal = 8,
    lbFeiten = 9,
    lbUitzoeken = 10,
    lbReferentie = 13,
    lbPrivacy = 15,
    lbToestemming = 17
};

// The mini-HTML with which every list shows a person: a coloured line of text, then small symbols.
namespace NsLijstHelper
{
// The ways in which a list relates its persons to the current one.
enum Modus {
    getuigeRelatie = 0,
    partner = 1,
    ouder = 2,
    kind = 3,
    gezin = 6,
    getuigeGeboorte = 9,
    getuigeOverlijden = 10
};

QString beeldHtml(int beeld); // the tag of an eLijstbeeld

// `beeld` comes in front, unless it is lbGeen.
QString persoonHtml(const ClsPersoon& huidige, const ClsPersoon& persoon, const ClsKoppelingRecord& koppeling,
                    int modus, const QString& extra, int beeld);
QString kleurHtml(const ClsPersoon& persoon); // the opening font tag
// The number of matches as a link, or a question mark for a person who waits in the queue.
QString onlineHtml(const ClsPersoon& persoon);
QString symbolenHtml(const ClsPersoon& persoon, bool metOnline);
QString lijstsymbolenHtml(const ClsPersoon& persoon); // for the person list, which has switches of its own
QString koppelingSymbolenHtml(const ClsPersoonRecord& persoon, const ClsKoppelingRecord& koppeling);
} // namespace NsLijstHelper
