/*
 * Checks how a file is laid down in a folder: equal content under the wanted name is reused, other
 * content gets the next free number before the extension. Failure gives an empty path with the
 * reason in errno.
 */
#include "platform/neerleggen.h"
#include "hulp/proefbestanden.h"
#include "hulp/volleschijf.h"
#include <cerrno>

using namespace Qt::StringLiterals;

TEST(Neerleggen, AFileIsKnownByItsContentAndTakesAFreeName)
{
    const QString bron = testmap() + u"bron"_s, map = testmap() + u"Foto's/diep/"_s;
    const struct {
        const char *inhoud, *gevraagd, *naam;
    } rijen[] = {
        {"opa", "foto.jpg", "foto.jpg"},
        {"oma", "foto.jpg", "foto_2.jpg"},
        {"opa", "Foto.jpg", "foto.jpg"},
        {"tante", "FOTO.JPG", "FOTO_3.JPG"}, // the folder may move to a disk that ignores case
        {"a", "zonder.punt/x", "zonder.punt/x"},
        {"b", "zonder.punt/x", "zonder.punt/x_2"},
        {"c", "zonder.punt", "zonder_2.punt"},
        {"d", "weg", "weg_2"}, // a link: writing there would fill somewhere else
        {"e", ".x", ".x"},
        {"f", ".x", ".x_2"},
    };
    QDir().mkpath(map);
    QFile::link(map + u"nergens"_s, map + u"weg"_s);
    // The second and third rounds meet the files of the first and must get the same names back, so
    // nothing is stored twice.
    for (const Neerleggen wijze : {Neerleggen::alsKopie, Neerleggen::alsVasteKopie, Neerleggen::verplaats})
        for (const auto& [inhoud, gevraagd, naam] : rijen) {
            // Written anew for each row, because moving takes the source away.
            schrijfProefbestand(bron, inhoud);
            EXPECT_EQ(legNeer(bron, map + QLatin1String(gevraagd), wijze), map + QLatin1String(naam));
            EXPECT_EQ(leesProefbytes(map + QLatin1String(naam)), inhoud);
        }
    EXPECT_EQ(legNeer(testmap() + u"nergens"_s, map + u"x"_s), QString());
    EXPECT_EQ(errno, ENOENT);
    // This content is not in the folder yet, so it has to be written and meets the full disk. No
    // half-written file with "~" in its name may stay behind.
    schrijfProefbestand(bron, "nieuw");
    const VollopendeSchijf vol(0);
    EXPECT_EQ(legNeer(bron, map + u"foto.jpg"_s), QString());
    EXPECT_EQ(errno, ENOSPC);
    EXPECT_EQ(QDir(map).entryList(QDir::Files).filter(u"~"_s), QStringList());
}
