/*
 * Lists the mounted file systems and sorts each into a group by its type and mount point. The list
 * starts with the root and the system folders, so those keep the group given here whatever is
 * mounted on them.
 */
#include "maintenance/schijven.h"
#include "platform/bestandssysteem.h"
#include <QStorageInfo>

using namespace Qt::StringLiterals;

Schijf::Groep Schijf::groepVan(const QString& bestandssysteem, const QString& pad)
{
    static const std::pair<Groep, QStringList> soorten[] = {
        {geen, u"tmpfs ramfs devtmpfs proc sysfs squashfs efivarfs autofs fuse.portal fuse.snapfuse"_s.split(u' ')},
        {cdrom, u"iso9660 udf"_s.split(u' ')},
        {netwerk, u"nfs nfs4 cifs smb3 smbfs afs ceph davfs fuse.sshfs fuse.rclone fuse.gvfsd-fuse"_s.split(u' ')},
        {verwisselbaar, u"vfat msdos exfat"_s.split(u' ')},
    };
    // Comes before the type table, because a root on squashfs would otherwise fall under `geen`.
    if (pad == u"/")
        return vast;
    for (const auto& [groep, namen] : soorten)
        if (namen.contains(bestandssysteem))
            return groep;
    // Reached by types outside the table: ext4 on /media/usb is removable, ext4 on /home is fixed.
    return pad.startsWith(u"/media/") || pad.startsWith(u"/run/media/") ? verwisselbaar : vast;
}

std::vector<Schijf> Schijf::alle()
{
    // The entries without a second value get `geen`.
    std::vector<Schijf> schijven = {{u"/"_s, vast}, {u"/proc"_s}, {u"/sys"_s}, {u"/dev"_s}, {u"/run"_s}};
    for (const QStorageInfo& volume : QStorageInfo::mountedVolumes()) {
        const QString pad = volume.rootPath(), soort = QString::fromLatin1(volume.fileSystemType());
        const bool bekend =
            std::any_of(schijven.begin(), schijven.end(), [&](const Schijf& s) { return s.pad == pad; });
        // A folder that is kept in memory, as /tmp often is, is searched with the drive that it lies on.
        if (!bekend && soort != u"tmpfs" && Bestandssysteem::mapBestaat(pad))
            schijven.push_back({pad, groepVan(soort, pad)});
    }
    return schijven;
}
