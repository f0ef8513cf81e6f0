// Kills a process that edits a tree at random moments and looks what the next start finds: `crashproef FOLDER
// [rounds]`.
#include "../tests/hulp/crashproef.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QGuiApplication>
#include <cstdio>

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc < 2) {
        std::puts("crashproef FOLDER [rounds]");
        return 1;
    }
    NsProgrammaSettings::leesIni({});
    NsInstellingen::leesIni({});
    const QString pad = QString::fromLocal8Bit(argv[1]) + QStringLiteral("/crashproef.kwsb");
    // The temporary database is gone at the end of this condition, before Crashproef starts on the
    // same path.
    if (!ClsDatabase(pad).nieuweStamboom())
        return 1;
    // Text that is not a number becomes 0, and then the loop below does no round at all.
    const unsigned ronden = argc > 2 ? QByteArray(argv[2]).toUInt() : 500;
    Crashproef proef(pad, 1);
    // An empty answer means that the round found nothing wrong; the first other answer is printed
    // with its round number and ends the run with exit code 1.
    for (unsigned ronde = 1; ronde <= ronden; ++ronde)
        if (const QString fout = proef.ronde(200'000); !fout.isEmpty()) {
            std::printf("round %u: %s\n", ronde, fout.toUtf8().constData());
            return 1;
        }
    std::printf("%u times killed, nothing lost; %zu persons\n", ronden, proef.aantalPersonen());
    return 0;
}
