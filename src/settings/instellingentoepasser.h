#pragma once
class QPoint;

// What settings ask of the main window: to apply changed preferences to the running program, and its menu of profiles.
// The main window puts itself behind this door; without it settings only change.
class IInstellingentoepasser
{
public:
    virtual ~IInstellingentoepasser() = default;
    // The font size from before the change starts the program again when it differs; `herbouw`: build the main window's
    // pages anew.
    virtual void instellingenToepassen(int vorigeLettergrootte, bool herbouw) = 0;
    virtual void toonProfielmenu(const QPoint& plaats) = 0; // on the screen
};

void zetInstellingentoepasser(IInstellingentoepasser* toepasser); // null: none
IInstellingentoepasser* instellingentoepasser();
