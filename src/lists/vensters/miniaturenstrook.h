#pragma once
#include <QScrollArea>
#include <cstdint>
#include <initializer_list>
#include <vector>

struct ClsMateriaalHoofdvenster;

// A row of thumbnails with their descriptions: the pictures that belong to the event which a page of the main window
// shows. It hides itself while it has none. Main thread only.
class Miniaturenstrook : public QScrollArea
{
    Q_OBJECT
public:
    explicit Miniaturenstrook(QWidget* ouder = nullptr);

    // Of a person's media, the existing pictures on one of these kinds of event with this id. Nothing while the user
    // wants no thumbnails.
    void toon(const std::vector<ClsMateriaalHoofdvenster>& materiaal, std::initializer_list<std::uint32_t> soorten,
              std::uint32_t gebeurtenisId);

private:
    using Miniatuur = std::pair<QString, QString>; // the stored path and the description
    void bouwOp();

    std::vector<Miniatuur> miniaturen;
};
