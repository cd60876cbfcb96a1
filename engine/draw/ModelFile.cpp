/*
 * Reads an OBJ file line by line into a Model. Faces collect in one shape until a new group or
 * material begins; Finish then turns that shape into a mesh and a node. Places, normals and
 * texture places stay for the whole file, since faces count them from its start, while the shape
 * and its corner table start anew each time. ReadModel gives the result only if some node came of
 * it.
 */
#include "engine/core/Log.h"
#include "engine/draw/Model.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <locale>
#include <map>
#include <sstream>

namespace Engine
{
namespace
{
// The file's space is right-handed, ours is not: x changes its sign, and triangles turn round.
class ModelReader
{
public:
    explicit ModelReader(const std::string& file) : folder(std::filesystem::path(file).parent_path())
    {
        std::ifstream stream(file);
        for (std::string line; std::getline(stream, line);) Read(line);
        // The last group has no line after it that would close it.
        Finish();
    }

    std::shared_ptr<Model> Result() const { return model; }

private:
    using Corner = std::array<int, 3>;

    static std::istringstream Words(const std::string& line)
    {
        std::istringstream words(line);
        // Numbers in the file have a decimal point, whatever locale the program runs in.
        words.imbue(std::locale::classic());
        return words;
    }

    void Read(const std::string& line)
    {
        std::istringstream words = Words(line);
        std::string kind, name;
        words >> kind;
        Vector3 value(0);
        // A line whose numbers cannot be read matches none of the branches and is passed over.
        if (kind == "v" && words >> value.x >> value.y >> value.z) places.emplace_back(-value.x, value.y, value.z);
        else if (kind == "vn" && words >> value.x >> value.y >> value.z)
            normals.emplace_back(-value.x, value.y, value.z);
        else if (kind == "vt" && words >> value.x >> value.y) uvs.emplace_back(value.x, 1 - value.y);
        else if (kind == "f") ReadFace(words);
        else if ((kind == "o" || kind == "g") && words >> name)
        {
            // Before the new name is stored: the triangles so far belong to the old one. The same
            // holds for the material below, so a group with two materials becomes two nodes of one
            // name.
            Finish();
            group = name;
        }
        else if (kind == "usemtl" && words >> name)
        {
            Finish();
            // An unknown name gives no material. Libraries are read as their line comes, so they
            // have to precede their use.
            material = materials.contains(name) ? materials[name] : nullptr;
        }
        else if (kind == "mtllib" && words >> name) ReadMaterials(folder / name);
    }

    // Numbers count from 1, or back from the latest. What is missing or out of range becomes -1.
    static int IndexOf(const std::string& text, std::size_t count)
    {
        int number = 0;
        if (!(Words(text) >> number)) return -1;
        // With 10 entries, "1" gives 0 and "-1" gives 9, while "0" and "11" give -1.
        const int index = number < 0 ? static_cast<int>(count) + number : number - 1;
        return index >= 0 && index < static_cast<int>(count) ? index : -1;
    }

    void ReadFace(std::istringstream& words)
    {
        std::vector<std::uint32_t> face;
        for (std::string word; words >> word;)
        {
            std::array<std::string, 3> parts;
            std::istringstream pieces(word);
            // Empty parts stay empty: "7//3" has no texture place, and IndexOf makes -1 of it.
            for (std::string& part : parts) std::getline(pieces, part, '/');
            const Corner corner{IndexOf(parts[0], places.size()), IndexOf(parts[1], uvs.size()),
                                IndexOf(parts[2], normals.size())};
            // Without a place for one corner the whole face is dropped, as its triangles are only
            // added below.
            if (corner[0] < 0) return;
            face.push_back(CornerFor(corner));
        }
        // A fan around the first corner, turned round for the mirrored x: four corners give 0 2 1
        // and 0 3 2. Fewer than three give nothing.
        for (std::size_t i = 2; i < face.size(); ++i)
            shape.Triangles.insert(shape.Triangles.end(), {face[0], face[i], face[i - 1]});
    }

    // Faces share a corner only if all three numbers agree; the same place with another normal
    // gets a corner of its own.
    std::uint32_t CornerFor(const Corner& corner)
    {
        // The number offered is that of the position about to be added, so it is right only if
        // each new entry adds exactly one.
        const auto [entry, isNew] = corners.try_emplace(corner, static_cast<std::uint32_t>(shape.Positions.size()));
        if (!isNew) return entry->second;
        shape.Positions.push_back(places[static_cast<std::size_t>(corner[0])]);
        if (corner[1] >= 0) shape.Uvs.push_back(uvs[static_cast<std::size_t>(corner[1])]);
        if (corner[2] >= 0) shape.Normals.push_back(normals[static_cast<std::size_t>(corner[2])]);
        return entry->second;
    }

    void ReadMaterials(const std::filesystem::path& file)
    {
        std::ifstream stream(file);
        Material* current = nullptr;
        for (std::string line; std::getline(stream, line);)
        {
            std::istringstream words = Words(line);
            std::string kind, name;
            Color color = Color::White();
            words >> kind;
            // Colours that follow belong to this material; a Kd line before the first one is
            // ignored.
            if (kind == "newmtl" && words >> name)
                current = materials[name] = model->Materials.emplace_back(std::make_unique<Material>(name)).get();
            else if (current && kind == "Kd" && words >> color.R >> color.G >> color.B) current->SetMainColor(color);
        }
    }

    void Finish()
    {
        if (!shape.Triangles.empty())
        {
            Mesh* mesh = model->Meshes.emplace_back(std::make_unique<Mesh>(group, std::move(shape))).get();
            model->Nodes.push_back({.Name = group, .Mesh = mesh, .Material = material});
        }
        // Also drops corners left by refused faces. The table goes too, because its numbers point
        // into the old shape.
        shape = {};
        corners.clear();
    }

    std::filesystem::path folder;
    std::shared_ptr<Model> model = std::make_shared<Model>();
    std::vector<Vector3> places;
    std::vector<Vector3> normals;
    std::vector<Vector2> uvs;
    std::map<std::string, Material*> materials;
    std::string group = "Model";
    Material* material = nullptr;
    MeshShape shape;
    std::map<Corner, std::uint32_t> corners;
};
}

std::shared_ptr<Model> ReadModel(const std::string& file)
{
    // A file that cannot be opened yields no lines, so it ends in the same warning as one without
    // faces.
    std::shared_ptr<Model> model = ModelReader(file).Result();
    if (!model->Nodes.empty()) return model;
    LogWarning("The model " + file + " has nothing to show.");
    return nullptr;
}
}
