#pragma once

#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"

namespace client {

/// Covers the screen as long as it exists, also when something goes wrong meanwhile.
class LoadingCover {
public:
    explicit LoadingCover(const char* titleKey) { WrapErrors(LoadingScreen::Display(Loc::alize(titleKey))); }
    ~LoadingCover() { WrapErrors(LoadingScreen::Hide()); }
    LoadingCover(const LoadingCover&) = delete;
};

} // namespace client
