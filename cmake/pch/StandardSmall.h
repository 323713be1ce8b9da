#pragma once

#include "cmake/pch/Standard.h"
