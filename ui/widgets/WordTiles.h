#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A word shown as letter tiles. Each tile is a copy of the tile in the layout, with the letter in the text `caption`.
class WordTiles : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Bind<&WordTiles::tileTemplate>(); }
    void SetWord(const std::string& word);

private:
    platform::Ref<platform::Node> tileTemplate;
    std::vector<platform::Ref<platform::Node>> tiles;
};

} // namespace client
