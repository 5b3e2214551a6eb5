#pragma once

#include <memory>
#include <string>
#include <typeindex>

#include "engine/app/content.h"
#include "engine/object/template.h"

// Loading by address, as one does with what may have to be downloaded first: the asset arrives on a later frame. It is
// shared by all who hold it and freed when nobody does; loads of one address that overlap are one.
//
// Addresses end in ".template" (an Entity to copy), ".asset" (a record with FIELDS), or what the file is. Any of them
// can be loaded as std::string: its text.

namespace engine {

template<class T> using Asset = std::shared_ptr<const T>;

struct AnyAsset {
    std::shared_ptr<const void> held;
    std::type_index type = typeid(void);

    template<class T> Asset<T> As(const std::string& address) const
    {
        if (type != typeid(T)) throw InvalidCastException(address + " is no " + TypeName(typeid(T)));
        return std::static_pointer_cast<const T>(held);
    }
};

// How one kind of asset is made. Specialise it for kinds of your own; an error is thrown.
template<class T> struct AssetLoader {
    static Asset<T> Load(const std::string& address)
    {
        if (!HasContent("tables", address)) throw IOException("there is no asset \"" + address + "\"");
        const auto record = std::make_shared<T>();
        ReadContentRecord("tables", address, TypeOf<T>(), record.get());
        return record;
    }
};
template<> struct AssetLoader<Entity> {
    static Asset<Entity> Load(const std::string& address);
};
struct Sprite;
template<> struct AssetLoader<Sprite> {
    static Asset<Sprite> Load(const std::string& address);
};
template<> struct AssetLoader<std::string> {
    static Asset<std::string> Load(const std::string& address);
};

Stream<AnyAsset> LoadAnyAsset(const std::string& address, std::type_index type, AnyAsset (*load)(const std::string&));

template<class T> Stream<Asset<T>> LoadAsset(const std::string& address)
{
    return LoadAnyAsset(address, typeid(T),
                        [](const std::string& at) { return AnyAsset{AssetLoader<T>::Load(at), typeid(T)}; })
        .Map([address](const AnyAsset& asset) { return asset.As<T>(address); });
}

}
