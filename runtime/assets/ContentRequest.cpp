/*
 * Builds a material from a JSON file that gives its color, an optional picture and whether it is
 * lit. The request's base class finds the file and calls LoadMaterial; what that throws becomes
 * the request's error.
 */
#include "runtime/assets/ContentRequest.h"

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace Orvex {

static std::shared_ptr<Material> LoadMaterial(const Files& files, const std::string& reference,
                                              const ContentFile& file) {
    const nlohmann::json look = LoadJson(file.path);
    // Anything but an object counts as having no color and raises the error below; an object
    // without one is white.
    const auto color = look.is_object() ? ParseColor(look.value("color", "white")) : std::nullopt;
    if (!color) throw std::runtime_error("Could not load " + reference + ": no material");
    std::shared_ptr<Texture> texture;
    if (const std::string picture = look.value("texture", ""); !picture.empty()) {
        std::string error;
        texture = Texture::Load(file.Beside(files, picture), error);
        if (!texture) throw std::runtime_error("Could not load " + picture + ": " + error);
        texture->SetRepeats(look.value("repeats", false));
    }
    return (look.value("lit", true) ? Material::Lit : Material::Unlit)(*color, texture);
}

// The loader runs in a later frame: it has its own copy of the name but only a reference to files,
// which must live until then.
ContentMaterialRequest::ContentMaterialRequest(Container& scope, std::string reference)
    : ContentRequest(scope, reference, [&files = scope.Get<Files>(), reference](const ContentFile& file) {
          return LoadMaterial(files, reference, file);
      }) {}

}  // namespace Orvex
