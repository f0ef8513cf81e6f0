#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "services/sDlgVraag.h"
#include "services/vensters/nsStyle.h"
#include <QMainWindow>

int main(int argc, char** argv)
{
    Toepassing toepassing(argc, argv);
    zetMeldingen(&eenvoudigeMeldingen());
    zetFoutmelder(toonFout);
    NsStyle::pasUiterlijkToe();
    QMainWindow venster;
    venster.setWindowTitle(QStringLiteral("Kwistel"));
    venster.show();
    return toepassing.exec();
}
