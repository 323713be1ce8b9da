#pragma once

#include "cmake/pch/QtCore.h"

#include <QColor>
#include <QImage>
#include <QTransform>
