#pragma once
#include "hulp/testomgeving.h"
#include <QDir>
#include <QFile>

// Makes a file with its folders, and answers its path.
inline QString schrijfProefbestand(const QString& pad, const QByteArray& inhoud = "x")
{
    QDir().mkpath(QFileInfo(pad).path());
    QFile bestand(pad);
    EXPECT_TRUE(bestand.open(QIODevice::WriteOnly) && bestand.write(inhoud) == inhoud.size());
    return pad;
}

// Both are empty when there is no such file.
inline QByteArray leesProefbytes(const QString& pad)
{
    QFile bestand(pad);
    return bestand.open(QIODevice::ReadOnly) ? bestand.readAll() : QByteArray();
}

inline QString leesProefbestand(const QString& pad)
{
    return QString::fromUtf8(leesProefbytes(pad));
}
