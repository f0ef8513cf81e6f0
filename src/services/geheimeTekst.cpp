/*
 * Copies a text without its marked parts, counting how deep the marks are nested: "a[*b[*c*]d*]e"
 * becomes "ae".
 */
#include "geheimeTekst.h"

namespace
{
QString zonderGemarkeerd(const QString& text, bool isHtml)
{
    if (!text.contains(u'*'))
        return text;
    QString uit;
    int diepte = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QStringView rest = QStringView(text).mid(i);
        if (rest.startsWith(u"[*")) {
            ++diepte;
            ++i;
        } else if (rest.startsWith(u"*]")) {
            diepte = std::max(diepte - 1, 0);
            ++i;
        } else if (isHtml && rest[0] == u'<' && !rest.startsWith(u"<br")) { // a line break belongs to the text
            const QStringView tag = rest.left(rest.indexOf(u'>') + 1);
            // A tag ends any open mark and is itself kept: "a[*b</td>" becomes "a</td>".
            diepte = 0;
            uit += tag;
            // Without a ">" the tag is empty; adding -1 would then repeat this character for ever.
            i += std::max<qsizetype>(tag.size() - 1, 0);
        } else if (diepte == 0) {
            uit += text[i];
        }
    }
    return uit;
}
} // namespace

QString zonderFacultatief(const QString& text)
{
    return zonderGemarkeerd(text, false);
}

QString zonderFacultatiefHtml(const QString& html)
{
    return zonderGemarkeerd(html, true);
}
