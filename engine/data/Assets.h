#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine
{
// Where the files that come with the program lie: in the folder "assets" beside the program or above it, unless another
// one is set at start.
class AssetFolder
{
public:
    static void Set(std::string path);
    static const std::string& Path();
    // "Art/Sunrise" with one of the endings ("png", "jpg"), the first that is there; empty if none is.
    static std::string Find(std::string_view path, const std::vector<std::string>& endings);
};

// Things of one kind that are asked for by a path without file ending, as in "Art/Sunrise". The answer comes from the
// function that was registered for the path, else from a file in the asset folder, else there is none.
//
// An asset belongs to those who hold it and is gone with the last of them; asked for again meanwhile, it is the same
// one.
//
//     Assets<Texture>::ReadFiles({"png"}, LoadTexture);
//     Assets<Texture>::Register("UI/Icons/star", DrawStar);
//     const std::shared_ptr<Texture> star = Assets<Texture>::Find("UI/Icons/star");
template <class Asset>
class Assets
{
public:
    using Maker = std::function<std::shared_ptr<Asset>()>;
    using Reader = std::function<std::shared_ptr<Asset>(const std::string& file)>;

    static void Register(std::string path, Maker maker) { Makers()[std::move(path)] = std::move(maker); }
    static void ReadFiles(std::vector<std::string> endings, Reader reader)
    {
        Files() = {std::move(endings), std::move(reader)};
    }

    static std::shared_ptr<Asset> Find(const std::string& path)
    {
        std::weak_ptr<Asset>& known = Known()[path];
        std::shared_ptr<Asset> asset = known.lock();
        if (!asset) known = asset = Make(path);
        return asset;
    }
    // For whoever makes one in another way: from now on everybody finds it. The one that is alive already is kept.
    static std::shared_ptr<Asset> Share(const std::string& path, std::shared_ptr<Asset> made)
    {
        std::weak_ptr<Asset>& known = Known()[path];
        if (std::shared_ptr<Asset> asset = known.lock()) return asset;
        known = made;
        return made;
    }

private:
    static std::shared_ptr<Asset> Make(const std::string& path)
    {
        const auto maker = Makers().find(path);
        if (maker != Makers().end()) return maker->second();
        const auto& [endings, reader] = Files();
        const std::string file = AssetFolder::Find(path, endings);
        return file.empty() ? nullptr : reader(file);
    }

    static std::map<std::string, Maker>& Makers()
    {
        static std::map<std::string, Maker> makers;
        return makers;
    }
    static std::pair<std::vector<std::string>, Reader>& Files()
    {
        static std::pair<std::vector<std::string>, Reader> files;
        return files;
    }
    static std::map<std::string, std::weak_ptr<Asset>>& Known()
    {
        static std::map<std::string, std::weak_ptr<Asset>> known;
        return known;
    }
};
}
