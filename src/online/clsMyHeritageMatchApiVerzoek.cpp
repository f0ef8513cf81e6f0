// The body of a match request: the person asked about, with the close family inside it.
#include "database/recordbestanden.h"
#include "online/clsMyHeritageMatchApi.h"
#include "online/libjson.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsMyHeritage.h"
#include "storage/clsDatabaseHeader.h"
#include <QUuid>

using namespace Qt::StringLiterals;

namespace
{
// persoonJson compares its role with this text to decide who gets the client key, the photo data
// and the facts.
const QString proband = u"proband"_s;

// JSON allows no control character in a text.
QString verwijderRegeleinden(QString text)
{
    // Line ends vanish and other control characters become a space, so a tab between two words
    // keeps them apart. This runs over the finished request, and so over its layout as well as its
    // texts.
    text.remove(u'\r').remove(u'\n');
    std::replace_if(
        text.begin(), text.end(), [](QChar teken) { return teken.unicode() < u' '; }, u' ');
    return text;
}
} // namespace

// The online filter has a switch of its own, so the rules apply also while the general filter is off.
bool ClsMyHeritageMatchApi::magVersturen(std::uint32_t persoonId) const
{
    // The guard sets the filter for the length of this call. That matters to verzoekJson, which
    // switches the filter off and goes on reading whole records after each person judged here.
    const Privacystatus::Wacht filter(PreferencesOnlineServices.PrivacyFilter ? pfsToepassen : pfsNietToepassen);
    ClsPersoon persoon = boom.personenlijst.geefKopie(persoonId);
    // A copy of somebody who is not in the list has number 0.
    return persoon.idGet() != 0 && boom.privacyfilterRegels(persoon, false);
}

bool ClsMyHeritageMatchApi::noem(std::uint32_t persoonId)
{
    // Somebody already mentioned is not judged again, so one request treats a person the same
    // everywhere. A refusal is not remembered and is worked out anew at the next call.
    if (!genoemd.contains(persoonId) && !magVersturen(persoonId))
        return false;
    genoemd.insert(persoonId);
    return true;
}

QString ClsMyHeritageMatchApi::stamboomGuid() const
{
    // The first three numbers are stored with their low byte first.
    QByteArray bytes(reinterpret_cast<const char*>(boom.header.stamboomGuid), sizeof boom.header.stamboomGuid);
    // Bytes 0 to 3, 4 to 5 and 6 to 7 are each turned round and the last eight stay in place.
    // Stored bytes 04 03 02 01 thus become 01 02 03 04, the order that fromRfc4122 expects.
    for (const auto& [begin, einde] : {std::pair(0, 4), std::pair(4, 6), std::pair(6, 8)})
        std::reverse(bytes.begin() + begin, bytes.begin() + einde);
    return QUuid::fromRfc4122(bytes).toString(QUuid::WithoutBraces).toUpper();
}

QString ClsMyHeritageMatchApi::persoonIdTekst(std::uint32_t persoonId) const
{
    // Both individual_id and parent_ids are made here, so a parent's id in one object equals the
    // id of that parent's own object in close_family.
    return stamboomGuid() + u'-' + QString::number(persoonId);
}

QString ClsMyHeritageMatchApi::oudersJson(std::uint32_t persoonId)
{
    ClsPersoonKoppelingen ouders;
    // Only biological parents are listed, whereas familieJson takes its parents from a wider
    // search. A hidden parent is left out of the ids as well.
    boom.zoekOudersVanSoort(persoonId, ouders, ksBiologisch);
    QStringList ids;
    for (const ClsPersoonKoppeling& ouder : ouders)
        if (noem(ouder.persoon.idGet()))
            ids += u'"' + persoonIdTekst(ouder.persoon.idGet()) + u'"';
    return ids.isEmpty() ? QString() : u',' + JsonArrayBegin(u"parent_ids") + ids.join(u", "_s) + JsonArrayEnd(false);
}

// The service is only told that there is a portrait; the picture itself is never sent.
QString ClsMyHeritageMatchApi::fotosJson(std::uint32_t persoonId) const
{
    constexpr int breedte = 96, hoogte = 128;
    ClsMateriaalHoofdvenster portret;
    const bool gevonden = boom.geefJpegFoto(persoonId, portret);
    // The portrait is not counted among the other photos: gevonden counts as 1, so five photos
    // including a portrait give "4". The number is written as text.
    QString json = u',' + JsonStringPair(u"photos_count", QString::number(boom.telFotos(persoonId) - gevonden), false);
    if (gevonden)
        json += u',' + JsonArrayBegin(u"images") + JsonObjectBegin() +
                JsonStringPair(u"url", u"data:image/jpg;base64,V4NC98"_s, true) + JsonIntPair(u"width", breedte, true) +
                JsonIntPair(u"height", hoogte, false) + JsonObjectEnd(false) + JsonArrayEnd(false);
    return json;
}

// Without its closing brace; empty for a person who has no name at all.
QString ClsMyHeritageMatchApi::persoonJson(const QString& rol, const ClsPersoon& persoon,
                                           const ClsRelatieRecord* relatie)
{
    const ClsMyHeritageMatchApiNamesRecord namen = vulNamen(persoon);
    // For a relative the empty text makes familieJson skip the person. The proband must have a
    // name, because verzoekJson adds its other parts and the closing brace without looking.
    if (!namen.heeftAchternaam() && !namen.heeftVoornaam())
        return {};
    QString json = JsonObjectBegin();
    if (rol == proband) {
        json += JsonStringPair(u"client_key", NsMyHeritage::partnerSleutel(), true);
        // The match type is left out altogether when the settings give none.
        if (const QString type = matchTypeTekst(); !type.isEmpty())
            json += JsonStringPair(u"match_type", type, true);
    } else {
        json += JsonStringPair(u"relationship_type", rol, true);
    }
    // The names end in a comma and may be absent, so a member that is always written follows them.
    // Behind the gender there is no comma: the parents, photos and events may be empty and bring
    // their own. Sex 0 gives "F", 1 gives "M" and anything else "U".
    json += JsonStringPair(u"individual_id", persoonIdTekst(persoon.idGet()), true) + namen.json() +
            JsonStringPair(u"is_alive", persoon.overledenGet() ? u"false"_s : u"true"_s, true) +
            JsonStringPair(u"gender", QStringList{u"F"_s, u"M"_s}.value(persoon.geslachtGet(), u"U"_s), false) +
            oudersJson(persoon.idGet());
    if (rol == proband)
        json += fotosJson(persoon.idGet());
    json += gebeurtenissenJson(u"events", gebeurtenissenVan(persoon, rol == proband));
    // Only a spouse comes with a relation, so only there do the marriage and divorce events
    // appear.
    if (relatie)
        json += gebeurtenissenJson(u"family_events", gebeurtenissenVan(*relatie));
    return json;
}

// In the order in which the main window shows them.
QStringList ClsMyHeritageMatchApi::familieJson(const ClsPersoon& persoon)
{
    const std::uint32_t id = persoon.idGet();
    ClsPersoonKoppelingen ouders, partners, kinderen, gezin;
    boom.zoekGekoppeldePersonen(id, ktOuder, false, ouders);
    boom.zoekGekoppeldePersonen(id, ktPartner, persoon.partnersGesorteerdGet(), partners);
    boom.zoekGekoppeldePersonen(id, ktKind, persoon.kinderenGesorteerdGet(), kinderen);
    // Siblings are found through the parents and sorted as the first parent prescribes. That
    // parent may be read only after the check that there is one.
    boom.zoekBroersEnZusters(ouders, gezin, !ouders.isLeeg() && ouders[0].persoon.kinderenGesorteerdGet());

    QStringList objecten;
    const auto plaats = [&](const QString& rol, const ClsPersoon& verwant, const ClsRelatieRecord* relatie = nullptr) {
        // The children of the parents can include the person asked about, who must not become a
        // sibling of himself.
        if (verwant.idGet() == id || !noem(verwant.idGet()))
            return;
        if (const QString json = persoonJson(rol, verwant, relatie); !json.isEmpty())
            objecten += json + JsonObjectEnd(false);
    };
    // A parent whose sex is not known to be female is sent as the father.
    for (const ClsPersoonKoppeling& ouder : ouders)
        plaats(ouder.persoon.geslachtGet() == gsVrouw ? u"mother"_s : u"father"_s, ouder.persoon);
    for (const ClsPersoonKoppeling& partner : partners) {
        ClsRelatieRecord relatie;
        boom.leesRelatie(partner.koppeling.relatieId, partner.koppeling.id1, partner.koppeling.id2, relatie, true);
        // The relation lives only for this round of the loop; plaats uses the pointer at once and
        // does not keep it.
        plaats(u"spouse"_s, partner.persoon, &relatie);
    }
    for (const ClsPersoonKoppeling& kind : kinderen)
        plaats(u"child"_s, kind.persoon);
    for (const ClsPersoonKoppeling& broerOfZus : gezin)
        plaats(u"sibling"_s, broerOfZus.persoon);
    return objecten;
}

QString ClsMyHeritageMatchApi::verzoekJson(std::uint32_t persoonId)
{
    Privacystatus::zet(pfsNietToepassen); // records are read whole; `noem` judges each person
    // The proband counts as mentioned from the start and is not judged by noem, so the caller has
    // to ask magVersturen beforehand. The assignment also forgets the people of an earlier
    // request.
    genoemd = {persoonId};
    const ClsPersoon persoon = boom.geefPersoon(persoonId);
    QString json = persoonJson(proband, persoon, nullptr);
    if (const QStringList familie = familieJson(persoon); !familie.isEmpty())
        json += u',' + JsonArrayBegin(u"close_family") + familie.join(u',') + JsonArrayEnd(false);
    // The proband's object is still open here, which is how the family ends up inside it.
    return verwijderRegeleinden(json + JsonObjectEnd(false));
}

QString ClsMyHeritageMatchApi::instellingenXml()
{
    const auto& keuze = PreferencesOnlineServicesMyHeritage;
    const QString type = matchTypeTekst();
    // All values go into one call of arg, so a percent sign in an inserted value is not taken for
    // a placeholder. An empty match type leaves out its whole element.
    return u"<VuskoSettings><Offline>%1</Offline><Error>%2</Error>"
           "<MinimalMatchConfidence>%3</MinimalMatchConfidence>%4</VuskoSettings>"_s.arg(
               keuze.MyHeritageOffline ? u"true"_s : u"false"_s, QString::number(int(keuze.MyHeritageError)),
               QString::number(int(keuze.MinimalConfidence)),
               type.isEmpty() ? QString() : u"<MatchType>%1</MatchType>"_s.arg(type));
}
