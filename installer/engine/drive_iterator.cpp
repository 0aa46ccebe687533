#include "installer/engine/drive_iterator.h"

namespace installer {

bool CDriveIterator::Next()
{
    for (CDriveIterator drive = *this; drive.GetLetter() < 'Z';) {
        ++drive.m_index;
        if (drive.GetType() != DRIVE_UNKNOWN) {
            *this = drive;
            return true;
        }
    }
    return false;
}

bool CDriveIterator::NextOfType(UINT type)
{
    for (CDriveIterator drive = *this; drive.Next();) {
        if (drive.GetType() == type) {
            *this = drive;
            return true;
        }
    }
    return false;
}

} // namespace installer
