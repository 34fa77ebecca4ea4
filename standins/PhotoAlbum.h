#pragma once

#include <filesystem>
#include <optional>

namespace Engine {
struct HttpReply;
struct HttpRequest;
}  // namespace Engine

namespace Orvex::StandIns {

// Where the photos of places and news are kept: those in content/photos, each under its file's name.
class PhotoAlbum {
public:
    explicit PhotoAlbum(const std::filesystem::path& content) : _folder(content / "photos") {}
    // None when the request goes to somebody else.
    std::optional<Engine::HttpReply> Answer(const Engine::HttpRequest& request) const;

private:
    const std::filesystem::path _folder;
};

}  // namespace Orvex::StandIns
