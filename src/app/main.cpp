#include "platform/vensters/toepassing.h"
#include <QMainWindow>

int main(int argc, char** argv)
{
    Toepassing toepassing(argc, argv);
    QMainWindow venster;
    venster.setWindowTitle(QStringLiteral("Kwistel"));
    venster.show();
    return toepassing.exec();
}
