/*
 * Lays out and draws text with a handful of HTML tags. The constructor cuts the source into
 * pieces, each a run of text, a picture or a line break with its full style, and verwerkTag
 * changes that style at each tag. zet places the pieces in lines for a given width; grootte, teken
 * and ankerOp each call it anew, so drawing and finding a link agree as long as they get the same
 * box, alignment and wrapping. Placed pieces point into stukken, so the lines must not outlive the
 * object or a change of that list.
 */
#include "miniHtml.h"
#include <QFontMetrics>
#include <QPainter>

namespace
{
QString attribuut(QStringView tag, QStringView naam)
{
    for (qsizetype van = 0;;) {
        const qsizetype i = tag.indexOf(naam, van, Qt::CaseInsensitive);
        if (i < 0)
            return {};
        van = i + naam.size();
        // "color" also stands inside "bgcolor".
        if (i == 0 || !tag[i - 1].isSpace() || van >= tag.size() || tag[van] != u'=')
            continue;
        QStringView rest = tag.mid(van + 1);
        // A value without quotes ends at the next space: color=red size=3 gives "red". One that
        // isn't closed runs to the end of the tag.
        const QChar einde = !rest.isEmpty() && (rest[0] == u'"' || rest[0] == u'\'') ? rest[0] : QChar(u' ');
        if (einde != u' ')
            rest = rest.mid(1);
        const qsizetype slot = rest.indexOf(einde);
        return rest.left(slot < 0 ? rest.size() : slot).toString();
    }
}

// The character at an "&", and how many characters it took.
QString verwijzing(QStringView vanaf, qsizetype& lengte)
{
    static constexpr struct {
        QStringView naam;
        char16_t waarde;
    } namen[] = {{u"&nbsp;", 0xA0}, {u"&lt;", u'<'},   {u"&gt;", u'>'},      {u"&amp;", u'&'},
                 {u"&quot;", u'"'}, {u"&copy;", 0xA9}, {u"&rsquo;", 0x2019}, {u"&plusmn;", 0xB1}};
    for (const auto& n : namen)
        if (vanaf.startsWith(n.naam)) {
            lengte = n.naam.size();
            return QString(QChar(n.waarde));
        }
    // In "&#8217;" the semicolon is at 6, so "8217" is read and 7 characters are used. At least
    // one digit is needed, and a hexadecimal code fails the conversion and stays text.
    const qsizetype punt = vanaf.left(10).indexOf(u';');
    if (punt > 2 && vanaf[1] == u'#') {
        bool goed = false;
        const uint code = vanaf.mid(2, punt - 2).toUInt(&goed);
        if (goed && code > 0 && code <= 0x10FFFF) {
            lengte = punt + 1;
            const char32_t een = code;
            return QString::fromUcs4(&een, 1);
        }
    }
    lengte = 1;
    return QStringLiteral("&");
}
} // namespace

MiniHtml::MiniHtml(const QString& html, const QFont& font) : basis(font)
{
    Stuk stijl;
    stijl.font = font;
    std::vector<Stuk> buiten; // the style around each open <font>
    const auto sluitStuk = [&] {
        if (!stijl.tekst.isEmpty())
            stukken.push_back(stijl);
        stijl.tekst.clear();
    };
    for (qsizetype i = 0; i < html.size();) {
        const QChar c = html[i];
        // A "<" before a space or digit, or without a ">" after it, is text: "3 < 5" stays whole.
        const bool isTag = c == u'<' && i + 1 < html.size() && (html[i + 1].isLetter() || html[i + 1] == u'/');
        const qsizetype slot = isTag ? html.indexOf(u'>', i) : -1;
        if (slot < 0) {
            // A carriage return adds nothing, so that CR and LF together give one space.
            qsizetype n = 1;
            if (c == u'&')
                stijl.tekst += verwijzing(QStringView(html).mid(i), n);
            else if (c != u'\r')
                stijl.tekst += c == u'\n' || c == u'\t' ? QChar(u' ') : c;
            i += n;
            continue;
        }
        const QStringView tag = QStringView(html).mid(i + 1, slot - i - 1);
        i = slot + 1;
        // The text so far must be stored before the tag changes the style it was written in.
        sluitStuk();
        verwerkTag(tag, stijl, buiten);
    }
    sluitStuk();
}

// Closing tags switch a property off whatever was open around it; only font keeps a stack. An
// unknown tag changes nothing, and the text inside it remains.
void MiniHtml::verwerkTag(QStringView tag, Stuk& stijl, std::vector<Stuk>& buiten)
{
    qsizetype einde = 0;
    while (einde < tag.size() && (tag[einde].isLetterOrNumber() || (einde == 0 && tag[0] == u'/')))
        ++einde;
    const QString naam = tag.left(einde).toString().toLower();
    const bool open = !naam.startsWith(u'/');
    const QString soort = open ? naam : naam.mid(1);
    if (soort == u"b" || soort == u"strong") {
        stijl.font.setBold(open);
    } else if (soort == u"i" || soort == u"em") {
        stijl.font.setItalic(open);
    } else if (soort == u"u") {
        stijl.font.setUnderline(open);
    } else if (soort == u"blink") {
        stijl.knippert = open && !stijl.knippert; // a second <blink> ends it as well
    } else if (soort == u"a") {
        stijl.anker = open ? attribuut(tag, u"href") : QString();
        stijl.font.setUnderline(open);
    } else if (soort == u"font") {
        if (open) {
            buiten.push_back(stijl);
            if (const QString kleur = attribuut(tag, u"color"); !kleur.isEmpty())
                stijl.kleur = QColor(kleur);
            if (const QString kleur = attribuut(tag, u"bgcolor"); !kleur.isEmpty())
                stijl.achtergrond = QColor(kleur);
            if (const int punten = attribuut(tag, u"size").toInt(); punten > 0 && punten < 100)
                stijl.font.setPointSize(punten);
        } else if (!buiten.empty()) {
            // Only what font can set is put back, so bold or a link begun inside it goes on after
            // it.
            stijl.kleur = buiten.back().kleur;
            stijl.achtergrond = buiten.back().achtergrond;
            stijl.font.setPointSizeF(buiten.back().font.pointSizeF() > 0 ? buiten.back().font.pointSizeF()
                                                                         : basis.pointSizeF());
            buiten.pop_back();
        }
    } else if (soort == u"img") {
        const QString bron = attribuut(tag, u"src");
        // Other sources are skipped. "idx:12" gives picture 12; zet takes a number of 0 or more
        // for a picture.
        if (bron.startsWith(u"idx:")) {
            Stuk beeld = stijl;
            beeld.beeld = QStringView(bron).mid(4).toInt();
            stukken.push_back(beeld);
        }
    } else if (soort == u"br" || soort == u"p") {
        Stuk regel = stijl;
        regel.nieuweRegel = true;
        // A closing p adds no break: two paragraphs get one break before each, none after.
        if (open)
            stukken.push_back(regel);
    }
}

bool MiniHtml::knippert() const
{
    return std::ranges::any_of(stukken, &Stuk::knippert);
}

int MiniHtml::beeldmaat() const
{
    return QFontMetrics(basis).height() * 9 / 10;
}

std::vector<MiniHtml::Regel> MiniHtml::zet(int breedte, bool afbreken) const
{
    const QFontMetrics gewoon(basis);
    // There is one line from the start, so regels.back() holds even without any piece.
    std::vector<Regel> regels(1);
    const auto nieuweRegel = [&] { regels.emplace_back(); };
    const auto plaats = [&](const Stuk& stuk, const QString& tekst, int w) {
        // A piece begins where the line ended so far; the greatest ascent gives pieces in
        // different fonts one baseline.
        Regel& regel = regels.back();
        const QFontMetrics maten(stuk.font);
        regel.stukken.push_back({&stuk, tekst, regel.breedte, w});
        regel.breedte += w;
        regel.stijging = std::max(regel.stijging, maten.ascent());
        regel.hoogte = std::max(regel.hoogte, maten.height());
    };
    for (const Stuk& stuk : stukken) {
        if (stuk.nieuweRegel) {
            nieuweRegel();
            continue;
        }
        if (stuk.beeld >= 0) {
            const int w = beeldmaat() + 2;
            // An empty line takes even what is too wide, or a blank line would come before it.
            if (afbreken && regels.back().breedte + w > breedte && regels.back().breedte > 0)
                nieuweRegel();
            plaats(stuk, {}, w);
            continue;
        }
        const QFontMetrics maten(stuk.font);
        if (!afbreken || regels.back().breedte + maten.horizontalAdvance(stuk.tekst) <= breedte) {
            plaats(stuk, stuk.tekst, maten.horizontalAdvance(stuk.tekst));
            continue;
        }
        for (qsizetype van = 0; van < stuk.tekst.size();) {
            qsizetype tot = stuk.tekst.indexOf(u' ', van);
            // The space goes with the word before it and counts in its width: "een twee" becomes
            // "een " and "twee".
            tot = tot < 0 ? stuk.tekst.size() : tot + 1;
            const QString woord = stuk.tekst.mid(van, tot - van);
            const int w = maten.horizontalAdvance(woord);
            if (regels.back().breedte + w > breedte && regels.back().breedte > 0)
                nieuweRegel();
            plaats(stuk, woord, w);
            van = tot;
        }
    }
    // A line without pieces, as between two breaks, gets the height of the basic font.
    for (Regel& regel : regels)
        if (regel.hoogte == 0) {
            regel.hoogte = gewoon.height();
            regel.stijging = gewoon.ascent();
        }

    if (!afbreken && breedte >= 0)
        for (Regel& regel : regels)
            kortIn(regel, breedte);
    return regels;
}

// In a line that is too long the text gives way to the pictures, links and badges at its end.
void MiniHtml::kortIn(Regel& regel, int breedte)
{
    const auto isTekst = [](const Geplaatst& deel) {
        return !deel.tekst.trimmed().isEmpty() && deel.stuk->anker.isEmpty() && !deel.stuk->achtergrond.isValid();
    };
    const int teveel = regel.breedte - breedte;
    // base() of the reverse search is the place just behind the last plain text, so where the tail
    // begins.
    const auto staart = std::find_if(regel.stukken.rbegin(), regel.stukken.rend(), isTekst).base();
    // With width 100, a line of 130 and a tail at 90, the tail moves to 60 and the text ends
    // there. A tail at 70 would come to 40, left of the middle, and the line stays as it is; so
    // does one that ends in plain text.
    if (teveel <= 0 || staart == regel.stukken.end() || staart->x - teveel < breedte / 2)
        return;
    const int grens = staart->x - teveel;
    for (auto deel = regel.stukken.begin(); deel != staart; ++deel) {
        if (deel->x + deel->breedte <= grens)
            continue;
        // A picture can't be shortened, so one that crosses the limit goes entirely.
        deel->breedte = deel->stuk->beeld >= 0 ? 0 : std::max(0, grens - deel->x);
        deel->tekst = QFontMetrics(deel->stuk->font).elidedText(deel->tekst, Qt::ElideRight, deel->breedte);
    }
    for (auto deel = staart; deel != regel.stukken.end(); ++deel)
        deel->x -= teveel;
    // After the loops, since erasing would make staart invalid.
    std::erase_if(regel.stukken, [](const Geplaatst& deel) { return deel.breedte == 0; });
    regel.breedte = breedte;
}

QSize MiniHtml::grootte(int breedte) const
{
    QSize uit(0, 0);
    // A negative width asks for the natural size without wrapping.
    for (const Regel& regel : zet(breedte, breedte >= 0)) {
        uit.rwidth() = std::max(uit.width(), regel.breedte);
        uit.rheight() += regel.hoogte;
    }
    return uit;
}

namespace
{
// Text wider than the box begins at its left whatever the alignment, so its beginning stays
// visible. In a box of 100 from 0, a width of 30 starts at 70 on the right and 35 in the centre.
int linkerkant(const QRect& vak, int breedte, Qt::Alignment uitlijning)
{
    if (breedte < vak.width() && (uitlijning & Qt::AlignRight))
        return vak.right() + 1 - breedte;
    if (breedte < vak.width() && (uitlijning & Qt::AlignHCenter))
        return vak.left() + (vak.width() - breedte) / 2;
    return vak.left();
}
} // namespace

void MiniHtml::teken(QPainter& schilder, const QRect& vak, const QColor& standaard, const Beelden& beelden,
                     Qt::Alignment uitlijning, bool afbreken) const
{
    const std::vector<Regel> regels = zet(vak.width(), afbreken);
    int hoogte = 0;
    for (const Regel& regel : regels)
        hoogte += regel.hoogte;
    // Text higher than the box starts at its top instead of above it.
    int y = vak.top() + (uitlijning & Qt::AlignTop ? 0 : std::max(0, (vak.height() - hoogte) / 2));
    schilder.save();
    schilder.setClipRect(vak, Qt::IntersectClip);
    for (const Regel& regel : regels) {
        const int links = linkerkant(vak, regel.breedte, uitlijning);
        for (const Geplaatst& deel : regel.stukken) {
            const int x = links + deel.x, over = vak.right() + 1 - x;
            if (over <= 0)
                break;
            const Stuk& stuk = *deel.stuk;
            if (stuk.beeld >= 0) {
                const int maat = beeldmaat();
                if (beelden)
                    beelden(stuk.beeld).paint(&schilder, x, y + (regel.hoogte - maat) / 2, maat, maat);
                continue;
            }
            const QFontMetrics maten(stuk.font);
            // Before the test for blinking, so a badge keeps its colour while its text is off.
            if (stuk.achtergrond.isValid())
                schilder.fillRect(x, y, deel.breedte, regel.hoogte, stuk.achtergrond);
            if (stuk.knippert && gedoofd)
                continue;
            schilder.setFont(stuk.font);
            schilder.setPen(stuk.kleur.isValid() ? stuk.kleur : standaard);
            const QString tekst = deel.breedte > over ? maten.elidedText(deel.tekst, Qt::ElideRight, over) : deel.tekst;
            schilder.drawText(x, y + regel.stijging, tekst);
        }
        y += regel.hoogte;
    }
    schilder.restore();
}

// A miss and a piece without a link both give the empty text. The ranges leave out their far edge,
// so two neighbours never claim the same point.
QString MiniHtml::ankerOp(const QRect& vak, QPoint punt, Qt::Alignment uitlijning, bool afbreken) const
{
    const std::vector<Regel> regels = zet(vak.width(), afbreken);
    int hoogte = 0;
    for (const Regel& regel : regels)
        hoogte += regel.hoogte;
    int y = vak.top() + (uitlijning & Qt::AlignTop ? 0 : std::max(0, (vak.height() - hoogte) / 2));
    for (const Regel& regel : regels) {
        const int x = punt.x() - linkerkant(vak, regel.breedte, uitlijning);
        for (const Geplaatst& deel : regel.stukken)
            if (punt.y() >= y && punt.y() < y + regel.hoogte && x >= deel.x && x < deel.x + deel.breedte)
                return deel.stuk->anker;
        y += regel.hoogte;
    }
    return {};
}

QString MiniHtml::kaal(const QString& html)
{
    if (!html.contains(u'<') && !html.contains(u'&'))
        return html;
    QString uit;
    // Pictures have no text and vanish; the list stays alive through the loop, as the range binds
    // to a member of the temporary.
    for (const Stuk& stuk : MiniHtml(html, QFont()).stukken)
        uit += stuk.nieuweRegel ? QStringLiteral("\n") : stuk.tekst;
    return uit.replace(QChar(0xA0), QChar(u' ')).trimmed();
}
