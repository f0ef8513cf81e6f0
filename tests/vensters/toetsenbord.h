#pragma once
#include <QTest>
#include <QtWidgets>

// Somebody who works with the keyboard alone. Every key goes where the focus is, as from a real one: to the menu that
// is open, else to the dialog that waits, else to the window.
class Toetsenbord
{
public:
    explicit Toetsenbord(QWidget* venster) : venster(venster) {}

    // Types a text, in which "<Alt+P>", "<Return>" and the like are keys. Returns when every key was pressed and no
    // dialog or menu is open any more.
    void operator()(const QString& reeks)
    {
        for (int i = 0; i < reeks.size(); ++i) {
            const int eind = reeks[i] == u'<' ? int(reeks.indexOf(u'>', i)) : -1;
            wachtrij << (eind < 0 ? reeks.mid(i, 1) : reeks.mid(i, eind - i + 1));
            if (eind > 0)
                i = eind;
        }
        QEventLoop lus;
        QTimer klaar;
        QElapsedTimer klok;
        klok.start();
        QObject::connect(&klaar, &QTimer::timeout, &lus, [&] {
            QWidget* open = QApplication::activePopupWidget() ? QApplication::activePopupWidget()
                                                              : QApplication::activeModalWidget();
            if (wachtrij.isEmpty() && !open)
                return lus.quit();
            if (klok.elapsed() < 10000)
                return;
            ADD_FAILURE() << reeks.toStdString() << ": stays open before \"" << wachtrij.join(QString()).toStdString()
                          << "\": " << (open ? open->windowTitle().toStdString() : "");
            wachtrij.clear();
            if (open)
                open->close();
            klok.start();
        });
        klaar.start(1);
        volgende();
        lus.exec();
    }

    // Goes there with Tab.
    void naar(const QString& veld)
    {
        for (int i = 0; i < 80; ++i) {
            if (const QWidget* in = venster->focusWidget(); in && in->objectName() == veld)
                return;
            (*this)(QStringLiteral("<Tab>"));
        }
        ADD_FAILURE() << "Tab does not reach " << veld.toStdString();
    }

private:
    void volgende()
    {
        if (wachtrij.isEmpty())
            return;
        QWidget* doel = QApplication::activePopupWidget();
        if (!doel) {
            QWidget* boven = QApplication::activeModalWidget() ? QApplication::activeModalWidget() : venster;
            if (QApplication::activeWindow() != boven)
                QApplication::setActiveWindow(boven);
            // A button answers a moment after its key, and one with a text ends its dialog.
            const auto knoppen = boven->findChildren<QAbstractButton*>();
            const auto ingedrukt = std::ranges::find_if(knoppen, [](const auto* knop) { return knop->isDown(); });
            if (ingedrukt != knoppen.end() && qobject_cast<QPushButton*>(*ingedrukt))
                gaatDicht = boven;
            if (ingedrukt != knoppen.end() || gaatDicht) {
                QTimer::singleShot(5, venster, [this] { volgende(); });
                return;
            }
            doel = boven->focusWidget() ? boven->focusWidget() : boven;
        }
        const QString teken = wachtrij.takeFirst();
        // The key may open a dialog and come back only when that is closed.
        QTimer::singleShot(0, venster, [this] { volgende(); });
        if (teken.size() == 1)
            return QTest::keyClick(doel, teken[0].toLatin1());
        const QKeyCombination toets = QKeySequence(teken.mid(1, teken.size() - 2))[0];
        QTest::keyClick(doel, toets.key(), toets.keyboardModifiers());
    }

    QWidget* venster;
    QStringList wachtrij;
    QPointer<QWidget> gaatDicht;
};
