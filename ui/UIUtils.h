// Placing nodes, and small questions about them. Much is on platform::Node itself: Children, Path, Root, Size.
#pragma once

#include "platform/draw/Image.h"

namespace client {

/// Puts a node below another, unscaled in its middle or stretched over all of it. It stays turned as it was.
void SetParent(platform::Node& node, platform::Node& parent, bool setOffsets);
/// As large as fits into the parent, in its middle.
void SetParentScaleToFit(platform::Node& node, platform::Node& parent);
void SetPosX(platform::Node& node, float x);
void SetPosY(platform::Node& node, float y);

/// As large as fits into the parent in the shape of the texture; the padding is a share of the parent's size.
platform::Vec2 SizeToParent(platform::TextureImage& image, float padding = 0);

/// At the end of the frame.
void DestroyAllChildren(platform::Node& parent);
/// At once, before a list is filled anew.
void DestroyImmediateAllChildren(const platform::Ref<platform::Node>& parent);

/// The one just below the root, or the node itself when there is none between.
platform::Node& GetPenultimateRootSceneObject(platform::Node& node);
/// Whether a finger at the node's place would touch it and nothing else. What only blurs the screen doesn't count.
bool IsSceneObjectOnTop(const platform::Ref<platform::Node>& target);

/// A clue as players read it: in capitals, with the places where words may break.
std::string PrepareHint(std::string text);
/// "#3", counted from 1; a dash for who has no place.
std::string PlaceNumber(int place);
/// One of the journeys' bosses, whom content and messages name in English, as the player calls him.
std::string BossName(const std::string& name);

} // namespace client
