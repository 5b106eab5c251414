#pragma once

// The X library, without those of its macros that have common names.
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

#undef Always
#undef Bool
#undef CursorShape
#undef False
#undef None
#undef Status
#undef Success
#undef True
