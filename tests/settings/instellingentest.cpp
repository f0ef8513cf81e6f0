#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/tIniFile.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QFile>

using namespace Qt::StringLiterals;
using namespace NsProgrammaSettings;

namespace
{
int aantalSleutels(const QString& pad)
{
    const TIniFile ini(pad);
    int aantal = 0;
    for (const QString& sectie : ini.ReadSections())
        aantal += int(ini.ReadSection(sectie).size());
    return aantal;
}
} // namespace

TEST(Instellingen, NewFilesHoldEveryKey)
{
    NsInstellingen::leesVoorkeuren(profielpad());
    schrijfIni();

    // 181 keys, less the test keys, those of the online option and those that only a hand writes.
    EXPECT_EQ(aantalSleutels(profielpad()), isTestversie ? 175 : 171);
    EXPECT_EQ(TIniFile(profielpad()).ReadString(u"PreferencesMain"_s, u"FontSize"_s, {}), u"12");
    // 467 keys are read. Not written: three of the debugger and ten empty recent reports; written only: the older name of
    // a lock and three of a seventh column.
    EXPECT_EQ(aantalSleutels(programmaSettingsPad()), 467 - 3 - 10 + 4);
}
