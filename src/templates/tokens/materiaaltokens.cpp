// The tokens for the media of the current person. Those that begin with _PHOT are for pictures, their twins with _MAT
// for every kind of file.
#include "database/eigenMappen.h"
#include "services/nsBestand.h"
#include "templates/sjabloonmappen.h"
#include "templates/tokens/clsSjabloonMemo.h"
#include "templates/tokens/gegevens.h"

namespace
{
using A = Tokenaanroep;

void media(A& a)
{
    // Must be the first parameter: further on it would be taken for an event by the loop below.
    // Either twin is accepted, whichever token is being run.
    const bool nietGepubliceerd = a.parameter().isToken(tkPHOTNOPUB) || a.parameter().isToken(tkMATNOPUB);
    if (nietGepubliceerd)
        a.neemParameter();
    std::vector<int> gebeurtenissen;
    // Stops at the first parameter that is no token and leaves it, with all that follows, in the
    // list. No events at all means media of any event.
    while (a.parameter().isToken())
        gebeurtenissen.push_back(a.neemParameter().tokenId);
    ClsSjabloonMemoList lijst;
    lijst.vul(a.database(), a.data, a.persoon, gebeurtenissen, a.token == tkMATBEGI || a.token == tkMATAMOU,
              nietGepubliceerd ? lijst.nietGepubliceerd : lijst.gepubliceerd);
    // Counts the records that match, without checking here whether their files exist or can be
    // read.
    if (a.token == tkPHOTAMOU || a.token == tkMATAMOU) {
        a.getal = int(lijst.memos.size());
        return;
    }
    doorloop(a, std::ssize(lijst.memos), [&](int i, ClsSjabloonParserData& data) {
        // Points into lijst, which must stay alive and unchanged during the walk. The tokens in
        // one block thus share one medium, with the name and size that an earlier token settled.
        data.media = &lijst.memos[std::size_t(i)];
        a.interpreteerBlok(a.persoon, data);
    });
}

// Outside a walk over media the current medium is the person's first, made afresh for each token.
Tokenhandler metMedium(void (*werk)(A&, ClsSjabloonMemo&))
{
    return [werk](A& a) {
        if (a.data.media)
            return werk(a, *a.data.media);
        // Published media of any known type count here, so the first one needn't be a picture. A
        // person without any leaves the token without a value.
        ClsSjabloonMemoList standaardMateriaal;
        standaardMateriaal.vulPubliek(a.database(), a.persoon);
        if (!standaardMateriaal.memos.empty())
            werk(a, standaardMateriaal.memos.front());
    };
}

void exporteer(A& a, ClsSjabloonMemo& medium)
{
    // Only tkMAT lets through files that aren't pictures; tkPHOT then prints an empty name without
    // a message.
    const QString fout = medium.exporteer(a.token == tkMAT, Sjabloonmappen::neemUitvoermap(a.parser),
                                          a.parser.toestand<Exportbestanden>(), EigenMappen::van(a.database()));
    if (!fout.isEmpty())
        a.fout(a.naam() + QStringLiteral(": ") + fout);
    a.tekst = medium.uitvoernaam();
}

void naamZonderKopie(A& a, ClsSjabloonMemo& medium)
{
    // When the report already has this file under some name, that name is used, so that the link
    // points to the existing copy.
    medium.bepaalNaamZonderKopie(a.parser.toestand<Exportbestanden>().naamVan(medium.pad, a.parser.uitvoermap));
    a.tekst = medium.uitvoernaam();
}

void naamOngewijzigd(A& a, ClsSjabloonMemo& medium)
{
    medium.bepaalNaamOngewijzigd();
    a.tekst = medium.uitvoernaam();
}
} // namespace

void vulMateriaaltokens(Tokenhandlers& tabel)
{
    using Memo = ClsSjabloonMemo;
    tabel.zet({tkPHOTBEGI, tkMATBEGI, tkPHOTAMOU, tkMATAMOU}, media);
    tabel.zet({tkPHOT, tkMAT}, metMedium(exporteer));
    tabel.zet({tkPHOTNOCY, tkMATNOCY}, metMedium(naamZonderKopie));
    tabel.zet({tkPHOTASISNOCY, tkMATASISNOCY}, metMedium(naamOngewijzigd));
    tabel.zet({tkPHOTFOLDER, tkMATFOLDER}, metMedium([](A& a, Memo& m) { a.tekst = NsBestand::mapUitPad(m.pad); }));
    // A title is a stored text like any other: files that it names are copied beside the report,
    // also when the medium itself isn't.
    tabel.zet({tkPHOTTITL, tkMATTITL}, metMedium([](A& a, Memo& m) { a.tekst = bereidTekstVoor(a, m.titel); }));
    // Asking for the height or width doesn't read the picture. In a walk a token that exports it
    // or names it without a copy must come earlier in the block, or the answer is -1.
    tabel.zet(tkPHOTHEIG, metMedium([](A& a, Memo& m) { a.getal = m.geefHoogte(); }));
    tabel.zet(tkPHOTWIDT, metMedium([](A& a, Memo& m) { a.getal = m.geefBreedte(); }));
    tabel.zetNietZelfstandig({tkPHOTNOPUB, tkMATNOPUB, tkDISP});
}
