#include "runtime/assets/ContentRequest.h"

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace Orvex {

std::filesystem::path FindContent(const Files& files, const std::string& reference) {
    const auto path = Files::Join(files.Shipped(), reference);
    std::error_code noFile;
    if (!path || !std::filesystem::is_regular_file(*path, noFile))
        throw std::runtime_error("Could not load " + reference + ": no such content");
    return *path;
}

static std::shared_ptr<Material> LoadMaterial(const Files& files, const std::string& reference) {
    const nlohmann::json look = LoadJson(FindContent(files, reference));
    const auto color = look.is_object() ? ParseColor(look.value("color", "white")) : std::nullopt;
    if (!color) throw std::runtime_error("Could not load " + reference + ": no material");
    std::shared_ptr<Texture> texture;
    if (const std::string picture = look.value("texture", ""); !picture.empty()) {
        std::string error;
        texture = Texture::Load(FindContent(files, picture), error);
        if (!texture) throw std::runtime_error("Could not load " + picture + ": " + error);
        texture->SetRepeats(look.value("repeats", false));
    }
    return (look.value("lit", true) ? Material::Lit : Material::Unlit)(*color, texture);
}

ContentMaterialRequest::ContentMaterialRequest(Container& scope, std::string reference)
    : ContentRequest([&files = scope.Get<Files>(), reference = std::move(reference)] {
          return LoadMaterial(files, reference);
      }) {}

}  // namespace Orvex
