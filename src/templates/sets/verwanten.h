#pragma once
#include "templates/sets/clsSjabloonSet.h"

// Fills a set with the relatives or witnesses of a person, as the calling thread may see them, each with the link by
// which it was found. `filter` is the token of the only kind that is wanted, or 0 for all. The answer is srToegevoegd,
// or what the set said of the first element that it refused.
namespace NsSjabloonParserHelper
{
eSetresultaat voegPartnersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                              int filter = 0);
// The children of the couple of a partner link; with a link that names no relation, all children of the person.
eSetresultaat voegKinderenVanRelatieToe(const ClsDatabase& boom, const ClsPersoon& persoon,
                                        const ClsKoppelingRecord& relatie, ClsSjabloonSetPersonen& set, int filter = 0);
eSetresultaat voegVadersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                            int filter = 0);
eSetresultaat voegMoedersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                             int filter = 0);

// `soort`: 0 the registration of the birth or death, 1 the baptism or burial.
eSetresultaat voegEvenementGetuigenToe(const ClsDatabase& boom, const ClsPersoon& persoon, eKoppelingtype type,
                                       int soort, ClsSjabloonSetPersonen& set);
// Nothing unless the person is one of the two partners.
eSetresultaat voegRelatieGetuigenToe(const ClsDatabase& boom, const ClsPersoon& persoon,
                                     const ClsKoppelingRecord& relatie, eKoppelingtype type,
                                     ClsSjabloonSetPersonen& set, int filter = 0);
// The persons whose events this one witnessed.
eSetresultaat voegGetuigenissenToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                                   int filter = 0);
} // namespace NsSjabloonParserHelper
