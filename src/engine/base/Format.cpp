#include "engine/base/Format.h"
