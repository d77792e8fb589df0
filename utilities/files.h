#pragma once

#include "utilities/export.h"

#include <QDir>
#include <QWidget>

#include <functional>

namespace NS_Utilities {

// Appends the absolute paths of a folder's files, in its sort order; hidden files and links are left out.
SONORAK_UTILITIES_EXPORT void enumDirectory(QDir& folder, QStringList& files, bool recursive);

// The file of the library that holds this address, or the program's own for none.
SONORAK_UTILITIES_EXPORT QString moduleLocation(const void* module);

// Opens a document in the program that the user has for it. The desktop may find out only later that there is
// none, and then this calls back.
SONORAK_UTILITIES_EXPORT bool LaunchHelpSystem(const QString& path, std::function<void()> notFound = {});

// Opens a document that lies beside a library, or warns that it can't.
SONORAK_UTILITIES_EXPORT void ShowHelpDocumentation(const QString& title, QWidget* parent,
                                                    const QString& fileName, const void* module);

} // namespace NS_Utilities
