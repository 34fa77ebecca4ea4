/*
 * Loads a photo from a web address, crops it to the tray's proportions and lays it on the floor as
 * a hexagon that fades in. An empty address is ignored silently, any other text that is not a web
 * address with a warning. If loading gives no texture, the floor stays as it was.
 */
#include "settlement/harvest/PlacePicture.h"

#include "app/widgets/UrlImageLoader.h"
#include "app/widgets/WebTexture.h"
#include "dice/DiceModels.h"
#include "engine/core/Log.h"
#include "engine/motion/Tween.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"
#include "settlement/scene/BoardKit.h"

namespace Orvex {

// The tray's radius reaches to the middle of a side; dividing by the cosine of 30 degrees gives
// the distance to a corner.
constexpr float kRadius = DiceModels::kTrayRadius / 0.866f;
constexpr glm::vec2 kSize{2 * kRadius, 1.732f * kRadius};

static Mesh Floor() {
    std::array<glm::vec2, 6> corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        const float angle = glm::radians(-60 * float(i));
        corners[i] = kRadius * glm::vec2(std::cos(angle), std::sin(angle));
    }
    Mesh floor = Shapes::FromPolygon(corners);
    floor.uv.clear();
    // Maps the hexagon's bounding box to 0 to 1: its middle lands on 0.5, the corner at x =
    // kRadius on u = 1.
    for (const glm::vec3& at : floor.vertices) floor.uv.push_back(0.5f + glm::vec2(at.x, -at.z) / kSize);
    return floor;
}

void PlacePicture::LoadImage(std::string url) {
    if (url.empty()) return;
    if (!UI::IsWebAddress(url))
        return Log::Warning("SettlementDiceViewController InitializePoiImage - not a url: $" + url);
    Load(std::move(url));
}

// As much of it as covers the floor.
Task<> PlacePicture::Load(std::string url) {
    const std::shared_ptr<Texture> texture = co_await UI::LoadTexture(*_http, std::move(url));
    if (!texture) co_return;
    // The larger share becomes 1 and the other shrinks, so the photo is cropped and never
    // stretched. A square one gives (1, 0.866), and the offset below centers it by cutting 0.067
    // off both ends.
    const glm::vec2 cut = kSize / glm::vec2(texture->Size()), part = cut / glm::max(cut.x, cut.y);
    const auto material = Material::Lit(kWhite, texture);
    material->Set("_MainTex_ST", glm::vec4(part, (1.f - part) / 2.f));
    material->Set("_Opacity", 0.f);
    auto& photo = _kit->Show(Host(), _kit->Model("tray photo", Floor));
    photo.SetMaterial(material);
    photo.castsShadow = false;
    // Slightly above the floor, as two surfaces at the same height would flicker.
    photo.Host().SetLocalPosition({0, 0.03f, 0});
    Animate(*this, 0.4f, [material](float shown) { material->Set("_Opacity", shown); });
}

}  // namespace Orvex
