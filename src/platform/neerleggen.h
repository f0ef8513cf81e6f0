#pragma once
#include <QString>
#include <functional>

// Puts a picture or another file of the user somewhere, without harm to what is there. The same content is used again;
// where another content has the name, also one that differs only in case, the file gets a free one: "foto_2.jpg". So a
// picture is known by what is in it, and whoever names it must take the path that this answers: empty, with an error
// number, when the disk refuses. Folders are made. For every thread.
enum class Neerleggen {
    alsKopie,
    alsVasteKopie, // on the disk before this answers: the original may go next
    verplaats      // for a file that the program made itself
};
QString legNeer(const QString& bron, const QString& doel, Neerleggen wijze = Neerleggen::alsKopie);

// Only the path. `bezet` tells of further names that are not free.
QString plekVoor(const QString& bron, const QString& doel, const std::function<bool(const QString& pad)>& bezet = {});
