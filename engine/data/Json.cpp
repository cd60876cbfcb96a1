#include "engine/data/Json.h"

namespace Engine
{
void WriteJsonFields(JsonWriter& writer, std::span<const JsonField> fields, const void* record)
{
    writer.BeginObject();
    for (const JsonField& field : fields)
    {
        writer.Key(field.Name);
        field.Write(writer, static_cast<const std::byte*>(record) + field.Offset);
    }
    writer.EndObject();
}

void ReadJsonFields(JsonReader& reader, std::span<const JsonField> fields, void* record)
{
    // Nearly every text has the keys in the order of the list: the search begins where the last one ended.
    std::size_t next = 0;
    reader.ReadObject([&](std::string_view key) {
        for (std::size_t tried = 0; tried < fields.size(); ++tried)
        {
            if (next == fields.size()) next = 0;
            const JsonField& field = fields[next++];
            if (field.Name == key) return field.Read(reader, static_cast<std::byte*>(record) + field.Offset);
        }
        reader.Skip();
    });
}
}
