#include "common/ui/Windows.h"

#include <QGuiApplication>

#include <windows.h>

namespace tessarine {
namespace {

/// A service's session shows no windows, and Wine makes none without a display.
bool hasDisplay() {
    USEROBJECTFLAGS station{};
    if (GetUserObjectInformationW(GetProcessWindowStation(), UOI_FLAGS, &station, sizeof station, nullptr) &&
        !(station.dwFlags & WSF_VISIBLE))
        return false;
    const HWND window =
        CreateWindowExW(0, L"STATIC", nullptr, WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, nullptr, nullptr);
    return window && DestroyWindow(window);
}

} // namespace

void prepareForDisplay() {
    if (!hasDisplay())
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Else Qt takes AltGr, which types letters such as "ś", for Ctrl+Alt, and so for a shortcut.
    else if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "windows:altgr");
    // That platform does not look for them itself.
    if (qEnvironmentVariableIsEmpty("QT_QPA_FONTDIR"))
        qputenv("QT_QPA_FONTDIR", qgetenv("WINDIR") + "\\Fonts");
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    // Twice the size at 150 % would leave too little room.
    QGuiApplication::setHighDpiScaleFactorRoundingPolicy(Qt::HighDpiScaleFactorRoundingPolicy::PassThrough);
}

} // namespace tessarine
