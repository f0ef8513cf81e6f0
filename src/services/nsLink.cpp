/*
 * Finds the file behind a shortcut. ResolveShortCut picks a reader by extension: one takes the
 * first line of a text file, the other steps through the binary parts of a Windows shortcut, where
 * each optional part must be skipped by its own length to reach the next. Relative paths from both
 * readers are resolved against the shortcut's folder, and reading errors come back to
 * ResolveShortCut as exceptions.
 */
#include "nsLink.h"
#include "nsBestand.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QDir>
#include <QtEndian>

namespace
{
// A path written relative to the shortcut's folder, as it stands on this disk.
QString vanuitMap(const QString& koppeling, const QString& doel)
{
    const QString ruw =
        Bestandssysteem::metSchuineStrepen(NsBestand::volledigPad(NsBestand::mapUitPad(koppeling)) + u'/' + doel);
    // cleanPath drops a closing slash, so the test below looks at the text from before it.
    const QString pad = QDir::cleanPath(ruw);
    return Bestandssysteem::zoekBestand(ruw.endsWith(u'/') ? pad + u'/' : pad); // a folder shows that it is one
}

QString doelVanKlnk(const QString& pad)
{
    QByteArray regel = Bestandssysteem::inhoudVanBestand(pad);
    qsizetype einde = 0;
    // Only the first line counts, and a null byte ends it too: what follows in the file is
    // ignored.
    while (einde < regel.size() && regel[einde] != '\r' && regel[einde] != '\n' && regel[einde] != '\0')
        ++einde;
    return vanuitMap(pad, NsTekst::vanAnsi(regel.left(einde)));
}

// Reads numbers and texts of a Windows shortcut; anything outside the file raises.
class Lnk
{
public:
    explicit Lnk(QByteArray inhoud) : bytes(std::move(inhoud)) {}

    template <typename T> T getal(qint64 plaats) const { return qFromLittleEndian<T>(deel(plaats, sizeof(T)).data()); }
    QString ansi(qint64 plaats) const
    {
        // A text without a null byte runs to the end of the file. A start beyond that end makes
        // the count negative, which deel refuses.
        const QByteArrayView rest = deel(plaats, bytes.size() - plaats);
        const qsizetype einde = rest.indexOf('\0');
        return NsTekst::vanAnsi(einde < 0 ? rest : rest.first(einde));
    }
    QByteArrayView deel(qint64 plaats, qint64 aantal) const
    {
        // The offsets come from the file itself, in at most 32 bits, so this sum in 64 bits can't
        // overflow.
        if (plaats < 0 || aantal < 0 || plaats + aantal > bytes.size())
            throw Exception(QStringLiteral("Unable to load IShellLink"));
        return QByteArrayView(bytes).sliced(plaats, aantal);
    }

private:
    QByteArray bytes;
};

QString doelVanLnk(const QString& pad)
{
    enum : quint32 { metLijst = 1, metPlaats = 2, metNaam = 4, metRelatief = 8, unicode = 0x80 };
    constexpr qint64 kop = 0x4C;
    const Lnk lnk(Bestandssysteem::inhoudVanBestand(pad));
    if (lnk.getal<quint32>(0) != kop)
        throw Exception(QStringLiteral("Unable to load IShellLink"));
    const quint32 vlaggen = lnk.getal<quint32>(0x14);
    qint64 plaats = kop;
    // The length of the list doesn't count its own 2 bytes, unlike that of the location part
    // below, which includes its length field.
    if (vlaggen & metLijst)
        plaats += 2 + lnk.getal<quint16>(plaats);

    QString doel;
    if (vlaggen & metPlaats) {
        // The path is stored in two pieces, a base and a rest, whose offsets count from the start
        // of this part.
        if (lnk.getal<quint32>(plaats + 8) & 1) // on a local disk
            doel =
                lnk.ansi(plaats + lnk.getal<quint32>(plaats + 16)) + lnk.ansi(plaats + lnk.getal<quint32>(plaats + 24));
        plaats += lnk.getal<quint32>(plaats);
    }
    // A drive letter means nothing here; the relative path still holds when the folder was copied as a whole.
    const int tekenbreedte = vlaggen & unicode ? 2 : 1;
    // The length is in characters: a Unicode name of 5 takes 2 + 10 bytes. It is skipped only to
    // reach the relative path.
    if (vlaggen & metNaam)
        plaats += 2 + qint64(lnk.getal<quint16>(plaats)) * tekenbreedte;
    if (vlaggen & metRelatief) {
        const QByteArrayView ruw = lnk.deel(plaats + 2, qint64(lnk.getal<quint16>(plaats)) * tekenbreedte);
        QString relatief;
        if (tekenbreedte == 1)
            relatief = NsTekst::vanAnsi(ruw);
        else
            for (qsizetype i = 0; i < ruw.size(); i += 2)
                relatief += QChar(qFromLittleEndian<quint16>(ruw.data() + i));
        const QString hier = vanuitMap(pad, relatief);
        // The relative path wins when its target exists. It is also the answer when there is no
        // other path, even if nothing is there.
        if (doel.isEmpty() || Bestandssysteem::bestaat(hier))
            return hier;
    }
    return doel;
}
} // namespace

QString NsBestand::ResolveShortCut(const QString& pad)
{
    const qint64 grootte = Bestandssysteem::bestaat(pad) ? Bestandssysteem::grootte(pad) : -1;
    if (grootte < 0)
        return {};
    const QString extensie = NsTekst::hoofdletters(extensieUitPad(pad));
    const bool isKlnk = extensie == u".KLNK";
    // An empty file has nothing to parse and stands for itself, even with a shortcut's extension.
    if (grootte == 0 || (!isKlnk && extensie != u".LNK"))
        return pad;
    try {
        return isKlnk ? doelVanKlnk(pad) : doelVanLnk(pad);
    } catch (const std::exception& e) {
        Diagnose::uitzondering(isKlnk ? QStringLiteral("ResolveShortCut (1)") : QStringLiteral("ResolveShortCut (2)"),
                               e);
        return {};
    }
}
