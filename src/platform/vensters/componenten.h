#pragma once
#include <QString>
#include <vector>

class QObject;

// Windows as the translator, the styles and the read-only look see them: components with a class, a caption and a hint,
// whatever widget stands behind them.

// "TEdit", "TMemo", "TComboBox", ... by the exact class of the object; a derived class answers its own name. A widget
// that stands for another says so with Q_CLASSINFO("klasse", "TAdvPanel"), or with a property "klasse" in its form.
QString klasseVan(const QObject* component);
bool isKlasse(const QObject* component, const char* klasse); // without regard to case

// Everything inside a window or frame, containers before what they hold; not the inner parts of ready-made widgets.
std::vector<QObject*> componentenVan(const QObject* eigenaar);

enum class Eigenschap {
    Caption, // text of a label, button, action, menu or page; title of a group or window
    Hint,    // "tool tip|text for the status bar"
    Filter   // of a dialog that opens or saves: "GEDCOM (*.ged)|*.ged", in the property "Filter"
};
// Empty when the component has none. Setting one that it doesn't have does nothing.
QString leesEigenschap(const QObject* component, Eigenschap eigenschap);
void zetEigenschap(QObject* component, Eigenschap eigenschap, const QString& waarde);

// The number that a form gives a component in its property "Tag"; 0 without.
int tagVan(const QObject* component);
