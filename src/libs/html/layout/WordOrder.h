#pragma once

#include "libs/html/boxes/CssLineBox.h"

namespace Html {

/// Corrects the order of words that are read from right to left. Call it after placing all words of the line from left
/// to right.
void ApplyWordOrder(CssLineBox& line);
/// True if the word is written from right to left.
bool IsReadFromRight(const CssRect& word);

}  // namespace Html
