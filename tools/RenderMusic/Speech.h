#pragma once

#include <string_view>

#include "Instruments.h"

// Somebody calls out a word in no language: only its vowels can be told. Letters as in Turkish, but y for ı, O for ö, U
// for ü, S for ş and C for ç; a blank is a breath.
[[nodiscard]] Hits Say(std::string_view word, float hz);
