#pragma once

#include "platform/hresult.h"
#include "utilities/export.h"

#include <QWidget>

#include <functional>

namespace NS_Utilities {

// False off the GUI thread, and everywhere before the application object exists.
SONORAK_UTILITIES_EXPORT bool mainThreadRunning();

// Closes the active pop-up when called on the GUI thread. Answers whether none is open afterwards.
SONORAK_UTILITIES_EXPORT bool cancelPopupWidgets();

// Lets the field in which the user types give its text, as if he had gone elsewhere.
SONORAK_UTILITIES_EXPORT void acceptTypedText();

// The Shift, Control and Alt keys held at this moment, whatever events are still waiting.
SONORAK_UTILITIES_EXPORT Qt::KeyboardModifiers modifierState();

// Whether the user interface speaks Japanese: set once, before windows open.
SONORAK_UTILITIES_EXPORT bool isLanguageJp();
SONORAK_UTILITIES_EXPORT void setIsLanguageJp(bool japanese);

SONORAK_UTILITIES_EXPORT void milisecondDelay(std::int32_t milliseconds);

// Whether a result means that the user cancelled.
SONORAK_UTILITIES_EXPORT bool aborted(HRESULT result);

// What the desktop's windows use up. These systems set no limit to it, so each count is 0 until it is
// replaced.
struct DesktopUse {
    std::function<int()> windows;
    std::function<int()> gdiHandles;
    std::function<int()> userHandles;
};
SONORAK_UTILITIES_EXPORT DesktopUse& desktopUse();

// Whether the desktop has handles left for a window that needs so many, with some to spare.
SONORAK_UTILITIES_EXPORT bool hasHandlesFor(int gdi = 0, int user = 0);

// Answers a new window as it is, or deletes it and answers none when the desktop holds too many windows;
// says so in a warning, unless silent.
SONORAK_UTILITIES_EXPORT QWidget* checkForSystemLimit(QWidget* widget, const char* title, bool silent);

// A widget with all that it holds, or all widgets of the application.
SONORAK_UTILITIES_EXPORT int numberOfWidgets(const QWidget* widget);

} // namespace NS_Utilities
