#include "clsBestandMetAantekeningNoderecords.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QtEndian>
#include <functional>

// The file: the number of notes, then each note followed by its children. A note: the length of its title in bytes, the
// title in UTF-16, its text id and its number of children in 32 bits each, and one byte that tells whether it is open.

namespace
{
[[noreturn]] void meldFout()
{
    throw Exception(QStringLiteral("Fout in aantekeningenbestand"));
}

[[noreturn]] void meldNietGeinitialiseerd()
{
    throw Exception(QStringLiteral("Aantekeningenbestand niet geïnitialiseerd"));
}

class Lezer
{
public:
    explicit Lezer(QByteArrayView bytes) : rest(bytes) {}
    bool isKlaar() const { return rest.isEmpty(); }

    QByteArrayView neem(quint32 aantal)
    {
        if (aantal > quint64(rest.size()))
            meldFout();
        const QByteArrayView deel = rest.first(aantal);
        rest = rest.sliced(aantal);
        return deel;
    }
    quint32 neemGetal() { return qFromLittleEndian<quint32>(neem(4).data()); }

private:
    QByteArrayView rest;
};

// Hands out the notes one by one. The file may have been made up: it decides nothing about the stack or about memory.
void leesNodes(const QString& pad, const std::function<void(AantekeningNode)>& geef)
{
    Geheugenstroom bestand;
    bestand.laadUitBestand(pad);
    if (bestand.bytes().isEmpty())
        return;
    Lezer lezer(bestand.bytes());
    if (lezer.neemGetal() == 0 && !lezer.isKlaar()) // the number of notes tells only this: zeros are no notes
        meldFout();

    std::vector<quint32> nogKinderen; // of each note above the present one
    while (!lezer.isKlaar() || !nogKinderen.empty()) {
        AantekeningNode node;
        node.niveau = quint32(nogKinderen.size());
        const QByteArrayView titel = lezer.neem(lezer.neemGetal());
        node.titel.resize(titel.size() / 2);
        std::memcpy(node.titel.data(), titel.data(), std::size_t(node.titel.size()) * 2);
        node.tekstId = lezer.neemGetal();
        const auto kinderen = qint32(lezer.neemGetal());
        node.uitgeklapt = lezer.neem(1).front() != 0;
        if (node.niveau >= ClsBestandMetAantekeningNoderecords::maximumNiveau)
            meldFout();
        geef(std::move(node));

        if (!nogKinderen.empty())
            --nogKinderen.back();
        if (kinderen > 0)
            nogKinderen.push_back(quint32(kinderen));
        while (!nogKinderen.empty() && nogKinderen.back() == 0)
            nogKinderen.pop_back();
    }
}

// The number of notes directly below each one.
std::vector<quint32> telKinderen(const Aantekeningenboom& boom)
{
    std::vector<quint32> kinderen(boom.size());
    std::vector<std::size_t> ouders; // the way from the top to the present note
    for (std::size_t i = 0; i < boom.size(); ++i) {
        if (boom[i].niveau > ouders.size() || boom[i].niveau >= ClsBestandMetAantekeningNoderecords::maximumNiveau)
            meldFout();
        ouders.resize(boom[i].niveau);
        if (!ouders.empty())
            ++kinderen[ouders.back()];
        ouders.push_back(i);
    }
    return kinderen;
}

void voegGetalToe(QByteArray& bytes, quint32 getal)
{
    getal = qToLittleEndian(getal);
    bytes.append(reinterpret_cast<const char*>(&getal), sizeof getal);
}
} // namespace

ClsBestandMetAantekeningNoderecords::ClsBestandMetAantekeningNoderecords(Aantekeningenboom* boom)
    : ClsBestandbasis(QStringLiteral("AantekeningNodes"), kbAantekeningNodes, opSchijf), boomweergave(boom)
{
}

bool ClsBestandMetAantekeningNoderecords::maakAan()
{
    if (Bestandssysteem::bestaat(bestandspad))
        return false;
    try {
        Bestandsstroom(bestandspad, Bestandsstroom::maken);
        return true;
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("ClsBestandMetAantekeningNoderecords::maakAan"), e);
        return false;
    }
}

std::uint32_t ClsBestandMetAantekeningNoderecords::bestandsgrootte()
{
    return Bestandssysteem::bestaat(bestandspad)
               ? std::uint32_t(Bestandsstroom(bestandspad, Bestandsstroom::lezen).grootte())
               : 0;
}

void ClsBestandMetAantekeningNoderecords::initialiseer(const QString& pad)
{
    ClsBestandbasis::initialiseer(pad);
    maakAan();
    inhoud = Bestandssysteem::inhoudVanBestand(pad);
}

void ClsBestandMetAantekeningNoderecords::zetTerug()
{
    if (Bestandssysteem::bestaat(bestandspad) && Bestandssysteem::inhoudVanBestand(bestandspad) == inhoud)
        return;
    Bestandssysteem::vervangBestand(bestandspad, inhoud);
    zetAlleenLezen();
}

void ClsBestandMetAantekeningNoderecords::schrijfBoom()
{
    if (!boomweergave)
        meldNietGeinitialiseerd();
    const std::vector<quint32> kinderen = telKinderen(*boomweergave);
    QByteArray bytes;
    voegGetalToe(bytes, quint32(boomweergave->size()));
    for (std::size_t i = 0; i < boomweergave->size(); ++i) {
        const AantekeningNode& node = (*boomweergave)[i];
        voegGetalToe(bytes, quint32(node.titel.size()) * 2);
        bytes.append(reinterpret_cast<const char*>(node.titel.utf16()), node.titel.size() * 2);
        voegGetalToe(bytes, node.tekstId);
        voegGetalToe(bytes, kinderen[i]);
        bytes.append(node.uitgeklapt ? '\1' : '\0');
    }
    gewijzigd = true;
    zetAlleenLezen(); // with the mark of changes, which the new file takes over
    Bestandssysteem::vervangBestand(bestandspad, bytes);
    inhoud = bytes;
    zetAlleenLezen(); // when there was no file yet
}

// Reading leaves the attributes alone: they may hold the only mark of changes that were not saved yet.
void ClsBestandMetAantekeningNoderecords::Load()
{
    try {
        if (!boomweergave)
            meldNietGeinitialiseerd();
        leesNodes(bestandspad, [&](AantekeningNode node) { boomweergave->push_back(std::move(node)); });
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("ClsBestandMetAantekeningNoderecords::Load"), e);
        throw;
    }
}

void ClsBestandMetAantekeningNoderecords::tekstSet(std::set<std::uint32_t>& uit)
{
    try {
        leesNodes(bestandspad, [&](const AantekeningNode& node) {
            if (node.tekstId != 0)
                uit.insert(node.tekstId);
        });
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("ClsBestandMetAantekeningNoderecords::tekstSet"), e);
        throw;
    }
}
