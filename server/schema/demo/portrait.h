#pragma once

#include "chance.h"

#include "engine/engine.h"

namespace demo {

engine::Blob drawPortrait(Chance& chance); // of nobody: a small drawing as a .bmp file

} // namespace demo
