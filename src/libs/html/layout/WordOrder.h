#pragma once

#include "libs/html/boxes/CssLineBox.h"

namespace Html {

/// Words have been placed from left to right. This turns around those that are read the other way, in lines of either
/// direction.
void ApplyWordOrder(CssLineBox& line);
/// Whether its first letter is its rightmost one.
bool IsReadFromRight(const CssRect& word);

}  // namespace Html
