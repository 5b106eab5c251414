#pragma once

#include "libs/html/boxes/CssLineBox.h"

namespace Html {

/// Corrects the order of words that are read from right to left. Call it after placing all words of the line from left
/// to right.
void ApplyWordOrder(CssLineBox& line);
/// Returns where the signs begin that end the word but follow the direction of the line. Returns the length of the text
/// if there are none.
size_t SignsBehind(const CssRect& word);
/// True if the word is written from right to left.
bool IsReadFromRight(const CssRect& word);

}  // namespace Html
