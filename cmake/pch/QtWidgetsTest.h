#pragma once

#include "cmake/pch/QtWidgets.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
