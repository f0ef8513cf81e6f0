/*
 * Prepares names for comparison by stripping accents and cutting them into words.
 */
#include "services/zoeknaam.h"
#include <QRegularExpression>
#include <algorithm>

using namespace Qt::StringLiterals;

QString Zoeknaam::zonderAccenten(const QString& text)
{
    constexpr char16_t eersteMetAccent = u'À';
    if (std::ranges::all_of(text, [](QChar teken) { return teken < eersteMetAccent; })) // nearly every name
        return text;
    // Decomposing turns "é" into "e" and a separate mark, which the next step removes.
    QString uit = text.normalized(QString::NormalizationForm_D);
    uit.removeIf([](QChar teken) { return teken.category() == QChar::Mark_NonSpacing; });
    return uit;
}

QStringList Zoeknaam::woorden(const QString& text)
{
    // The lookarounds consume nothing: "d'Hondt" gives "d'" and "Hondt".
    static const QRegularExpression scheiding(u"[ ,]+|(?<=\\p{L}')(?=\\p{L})"_s);
    return text.split(scheiding, Qt::SkipEmptyParts);
}
