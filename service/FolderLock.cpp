#include "service/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

namespace Online
{

FolderLock::FolderLock(const std::filesystem::path& folder)
    : descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    // Some file systems know no locks; nobody is kept out there.
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    close(descriptor);
    throw std::runtime_error("An online service is already running with this data folder.");
}

FolderLock::~FolderLock() { close(descriptor); }

}
