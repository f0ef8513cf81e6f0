/*
 * Turns the text of a tag into its number, using a hash built once at the first call from the
 * header's list and some alternative spellings.
 */
#include "clsGedcomTagList.h"
#include <QHash>

eGedcomTag ClsGedcomTagList::zoek(QStringView tag)
{
    static const QHash<QStringView, eGedcomTag> tags{
#define KWISTEL_TAG(naam, nummer) {u"" #naam, gt##naam},
        KWISTEL_GEDCOMTAGS(KWISTEL_TAG)
#undef KWISTEL_TAG
        // Other spellings of the same.
        {u"_ALIA", gtALIA},
        {u"_DIV", gtDIV},
        {u"EMAIL", gtEMAI},
        {u"_COMM", gtNOTE},
        {u"_TITL2", gtTITL},
        {u"_TITL3", gtTITL},
        {u"_WITN", gtWITN},
    };
    return tags.value(tag, gtOnbekend);
}
