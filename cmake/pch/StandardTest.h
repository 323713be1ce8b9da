#pragma once

#include "cmake/pch/Standard.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
