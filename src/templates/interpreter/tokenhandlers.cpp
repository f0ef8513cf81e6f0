/*
 * Builds one table that leads from a token's number to the function that carries it out, and looks
 * handlers up in it. The first call of alle() makes a new table and passes it to each family in
 * turn; from then on it is constant and shared by its callers. A token can be claimed once, so two
 * claims on the same number end in an exception while the table is being built.
 */
#include "platform/uitzondering.h"
#include "tokenaanroep.h"

using namespace Qt::StringLiterals;

// The families of tokens. Each stands in a source file of its own.

// The language itself
void vulBesturingstokens(Tokenhandlers& tabel);
void vulFiltertokens(Tokenhandlers& tabel);
void vulVariabeletokens(Tokenhandlers& tabel);
void vulDialoogtokens(Tokenhandlers& tabel);

// Files, the environment and the settings
void vulUitvoertokens(Tokenhandlers& tabel);
void vulMetatokens(Tokenhandlers& tabel);
void vulBestandstokens(Tokenhandlers& tabel);
void vulOmgevingstokens(Tokenhandlers& tabel);
void vulVoorkeurtokens(Tokenhandlers& tabel);
void vulDatumdeeltokens(Tokenhandlers& tabel);

// The tree and sets
void vulPersoontokens(Tokenhandlers& tabel);
void vulRelatietokens(Tokenhandlers& tabel);
void vulFeittokens(Tokenhandlers& tabel);
void vulMateriaaltokens(Tokenhandlers& tabel);
void vulAantekeningtokens(Tokenhandlers& tabel);
void vulMatchtokens(Tokenhandlers& tabel);
void vulSettokens(Tokenhandlers& tabel);
void vulSetvullingtokens(Tokenhandlers& tabel);

namespace
{
void vulFamilies(Tokenhandlers& tabel)
{
    // The language itself
    vulBesturingstokens(tabel);
    vulFiltertokens(tabel);
    vulVariabeletokens(tabel);
    vulDialoogtokens(tabel);

    // Files, the environment and the settings
    vulUitvoertokens(tabel);
    vulMetatokens(tabel);
    vulBestandstokens(tabel);
    vulOmgevingstokens(tabel);
    vulVoorkeurtokens(tabel);
    vulDatumdeeltokens(tabel);

    // The tree and sets
    vulPersoontokens(tabel);
    vulRelatietokens(tabel);
    vulFeittokens(tabel);
    vulMateriaaltokens(tabel);
    vulAantekeningtokens(tabel);
    vulMatchtokens(tabel);
    vulSettokens(tabel);
    vulSetvullingtokens(tabel);
}
} // namespace

const Tokenhandlers& Tokenhandlers::alle()
{
    // A local static is built once, even when several threads arrive here together. If a family
    // throws, it stays unbuilt and the next call tries again.
    static const Tokenhandlers tabel = [] {
        Tokenhandlers nieuw;
        vulFamilies(nieuw);
        return nieuw;
    }();
    return tabel;
}

const Tokenhandler* Tokenhandlers::zoek(int token) const
{
    // A negative token becomes a huge position here, so the one comparison with the size rejects
    // it as well.
    const auto plaats = std::size_t(token);
    return plaats < handlers.size() && handlers[plaats] ? &handlers[plaats] : nullptr;
}

void Tokenhandlers::zet(int token, Tokenhandler handler)
{
    // Checked before the table grows, so a refused token leaves the table as it was.
    if (zoek(token))
        throw Exception(u"Token %1 heeft al een handler"_s.arg(token));
    handlers.resize(std::max(handlers.size(), std::size_t(token) + 1));
    handlers[std::size_t(token)] = std::move(handler);
}

void Tokenhandlers::zet(std::initializer_list<int> tokens, const Tokenhandler& handler)
{
    for (const int token : tokens)
        zet(token, handler);
}

void Tokenhandlers::zetZonderWerking(std::initializer_list<int> tokens)
{
    // An empty function still counts as a handler: zoek finds it, unlike a token that nobody
    // claimed.
    zet(tokens, [](Tokenaanroep&) {});
}

void Tokenhandlers::zetNietZelfstandig(std::initializer_list<int> tokens)
{
    // The name is asked for when the token runs, so one function serves the whole list.
    zet(tokens, [](Tokenaanroep& t) { t.waarschuwing(t.naam() + u" kan niet zelfstandig gebruikt worden."_s); });
}
