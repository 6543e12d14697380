#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The way from home to the letter challenge: a card and a row, which differ in their layout only.
class VaravLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();
    platform::Ref<platform::Text> streakLabel;
};

} // namespace client
