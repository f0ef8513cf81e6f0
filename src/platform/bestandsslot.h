#pragma once
#include <QByteArray>

// Locks on open files, beneath streams and locks of whole trees. They belong to the open file, not to the process, so
// that they hold between two openers inside one process too, and the system takes them back when a process dies.
namespace Bestandsslot
{
enum Soort { gedeeld, alleen };

// A descriptor that holds the lock, or -1 with errno; EWOULDBLOCK when somebody else has the file. What is locked bears
// the name: a file that was replaced or deleted between opening and locking is opened anew.
int open(const QByteArray& pad, int vlaggen, Soort soort);
// The file under this name is still the one that is open, and no other that took its place.
bool staatOp(int fd, const QByteArray& pad);
} // namespace Bestandsslot
