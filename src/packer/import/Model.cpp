// Converts glTF 2.0 models to the engine's assets. glTF coordinates are mirrored compared to the engine's, so
// x changes its sign everywhere.
#include <tiny_gltf.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/scene/animation/AnimationClip.h"
#include "engine/scene/rendering/Renderer.h"
#include "packer/import/Accessor.h"

namespace packer {
namespace {

using engine::ContentKind;
using engine::Format;
using engine::Json;
using engine::Matrix;
using engine::MeshData;
using engine::Quaternion;
using engine::TypeOf;
using engine::Vector2;
using engine::Vector3;

// Rate at which cubic curves are sampled, in frames per second.
constexpr float kFrameRate = 30;

// Negates x only, so (1, 2, 3) becomes (-1, 2, 3). It fits points and directions; scales have no
// side and stay as they are.
Vector3 Mirrored(Vector3 v) {
  return {-v.x, v.y, v.z};
}
// A mirror across x reverses turns about y and z but not those about x. A quarter turn about y,
// (0, 0.707, 0, 0.707), becomes (0, -0.707, 0, 0.707).
Quaternion Mirrored(Quaternion q) {
  return {q.x, -q.y, -q.z, q.w};
}
// Mirrors both what goes into the matrix and what comes out. The output side negates the x part of
// each column, the input side the whole x column. The identity therefore stays the identity, while
// a translation of (5, 0, 0) becomes (-5, 0, 0).
Matrix Mirrored(const Matrix& m) {
  return {-Mirrored(m.x), Mirrored(m.y), Mirrored(m.z), Mirrored(m.t)};
}

Json List(Vector3 v) {
  return Json::Array({v.x, v.y, v.z});
}
Json List(Quaternion q) {
  return Json::Array({q.x, q.y, q.z, q.w});
}

// Makes names unique, and removes characters with a meaning in paths or references.
class Names {
 public:
  std::string Make(std::string wanted, std::string_view kind) {
    std::ranges::replace(wanted, '/', '_');
    if (wanted.empty()) wanted = kind;
    std::string name = wanted;
    // Counts up from 2 until the set accepts the name: a second "Bone" becomes "Bone 2", a third
    // "Bone 3".
    for (int i = 2; !used_.insert(name).second; ++i) name = Format("{0} {1}", wanted, i);
    return name;
  }

 private:
  std::set<std::string> used_;
};

bool KeepPicture(tinygltf::Image* image, int, std::string*, std::string*, int, int,
                 const unsigned char* bytes, int size, void*) {
  // Copies only pictures from separate files. Pictures inside the model are read later by ReadView, which
  // checks their position; tinygltf doesn't.
  if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
  // Tells tinygltf that the bytes are still encoded, as ImportPicture needs the PNG or JPEG file
  // and not its pixels.
  image->as_is = true;
  return true;
}

// Holds one model during its conversion. The constructor parses it, and Run then fills the lists
// below. `nodes_`, `pictures_`, `materials_` and `meshes_` have the same order as the lists in the
// glTF file, so that an index from the file can be used in them directly.
class Model {
 public:
  Model(const std::string& bytes, const std::string& folder, std::string name) : name_(std::move(name)) {
    tinygltf::TinyGLTF reader;
    // Must be set before loading, as tinygltf calls it for the pictures while it reads the model.
    reader.SetImageLoader(&KeepPicture, nullptr);
    std::string error, warning;
    const auto size = static_cast<unsigned>(bytes.size());
    // Binary models begin with the letters "glTF"; anything else is read as JSON text. tinygltf
    // looks in `folder` for separate buffers and pictures.
    const bool read =
        bytes.starts_with("glTF")
            ? reader.LoadBinaryFromMemory(&source_, &error, &warning,
                                          reinterpret_cast<const unsigned char*>(bytes.data()), size, folder)
            : reader.LoadASCIIFromString(&source_, &error, &warning, bytes.data(), size, folder);
    if (!read) {
      while (error.ends_with('\n')) error.pop_back();
      throw std::runtime_error("a damaged model: " + (error.empty() ? "it cannot be read" : error));
    }
  }

  // The order matters. Materials refer to names in `pictures_`, clips need the paths from
  // NameNodes, and MakeNode looks up finished meshes and materials, so the node tree is made last.
  std::vector<ImportedAsset> Run() {
    NameNodes();
    // Keeps the first place free for the template, which must be the first asset but can only be
    // written at the end.
    assets_.resize(1);
    for (const auto& picture : source_.images) AddPicture(picture);
    for (const auto& material : source_.materials) AddMaterial(material);
    for (const auto& mesh : source_.meshes) AddMesh(mesh);
    for (const auto& animation : source_.animations) AddClip(animation);
    Json children = Json::Array();
    for (const int root : roots_) children.Elements().Add(MakeNode(root));
    assets_[0] = {ContentKind::Template, name_,
                  Json::Object({{"name", name_}, {"children", children}}).Write()};
    // A member isn't moved by a plain return. As the list is given away, Run can only be called
    // once for a Model.
    return std::move(assets_);
  }

 private:
  struct Node {
    // Index in `nodes_`, or -1 for a root.
    int parent = -1;
    std::string name;
    Json place;  // child indices from the model's root
  };

  // Returns an element by an index from the file and throws if there is none, including the -1
  // that tinygltf uses for a missing index. `List` may be const or not; the result follows it.
  template <class List>
  static auto& At(List& list, int index, std::string_view what) {
    if (index < 0 || index >= std::ssize(list))
      throw std::runtime_error(Format("there is no {0} {1}", what, index));
    return list[static_cast<size_t>(index)];
  }
  std::string Full(const std::string& part) const { return name_ + "/" + part; }

  // ---- Nodes

  void NameNodes() {
    if (source_.scenes.empty()) throw std::runtime_error("the model has no scene");
    nodes_.resize(source_.nodes.size());
    // Without a default scene the index is -1, which becomes scene 0. Nodes outside the chosen
    // scene keep a null `place`.
    roots_ = At(source_.scenes, std::max(source_.defaultScene, 0), "scene").nodes;
    NameNodes(roots_, -1, Json::Array());
  }

  // Walks down the tree and gives each node its parent, name and place. Names only have to differ
  // among siblings, so each list has its own Names. The second child of the first root has the
  // place [0, 1].
  void NameNodes(const std::vector<int>& list, int parent, const Json& above) {
    Names names;
    for (size_t i = 0; i < list.size(); ++i) {
      Node& node = At(nodes_, list[i], "node");
      // A place that is already set shows that the node was reached before. This also ends the
      // recursion if a node is its own descendant.
      if (!node.place.IsNull()) throw std::runtime_error("a node hangs below two others");
      node.parent = parent;
      node.name = names.Make(source_.nodes[static_cast<size_t>(list[i])].name, "Node");
      // The siblings start from the same list, so this node's index must go into a copy.
      node.place = above.Clone();
      node.place.Elements().Add(i);
      NameNodes(source_.nodes[static_cast<size_t>(list[i])].children, list[i], node.place);
    }
  }

  // Joins the names from the root down to the node, such as "Hips/Spine". The model's own name
  // isn't part of it.
  std::string PathOf(int index) const {
    const Node& node = At(nodes_, index, "node");
    return node.parent < 0 ? node.name : PathOf(node.parent) + "/" + node.name;
  }

  // Builds the JSON of a node and, by recursion, of those below it. Children keep the order of the
  // file, because the places from NameNodes count on it. The index needs no check here, as
  // NameNodes has already checked the whole scene.
  Json MakeNode(int index) {
    const tinygltf::Node& source = source_.nodes[static_cast<size_t>(index)];
    Json object = Json::Object({{"name", nodes_[static_cast<size_t>(index)].name}});
    AddPose(source, object);
    if (source.mesh >= 0) object.Members().Set("components", Json::Array({MakeRenderer(source)}));
    if (!source.children.empty()) {
      Json children = Json::Array();
      for (const int child : source.children) children.Elements().Add(MakeNode(child));
      object.Members().Set("children", children);
    }
    return object;
  }

  // Writes position, rotation and scale in the engine's coordinates. They come from the node's
  // matrix or from its separate fields, which win if both are there. Values equal to the defaults
  // are left out.
  static void AddPose(const tinygltf::Node& source, Json& object) {
    const auto at = [](const std::vector<double>& list, size_t i) { return static_cast<float>(list[i]); };
    Vector3 position, scale = Vector3::One();
    Quaternion rotation;
    if (source.matrix.size() == 16) {
      // The 16 numbers are stored column by column, and the fourth of each column isn't needed.
      // The translation is in numbers 12 to 14.
      const auto column = [&](size_t i) {
        return Vector3{at(source.matrix, i * 4), at(source.matrix, i * 4 + 1), at(source.matrix, i * 4 + 2)};
      };
      const Matrix matrix = Mirrored(Matrix{column(0), column(1), column(2), column(3)});
      position = matrix.t;
      scale = {matrix.x.Length(), matrix.y.Length(), matrix.z.Length()};
      // Lengths are never negative, so a matrix that mirrors would lose its sign. The triple
      // product is negative in that case, and x takes the sign because the rotation below is made
      // from y and z alone.
      if (matrix.x.Cross(matrix.y).Dot(matrix.z) < 0) scale.x = -scale.x;
      rotation = Quaternion::LookRotation(matrix.z, matrix.y);
    }
    if (source.translation.size() == 3)
      position =
          Mirrored(Vector3{at(source.translation, 0), at(source.translation, 1), at(source.translation, 2)});
    if (source.rotation.size() == 4)
      rotation = Mirrored(Quaternion{at(source.rotation, 0), at(source.rotation, 1), at(source.rotation, 2),
                                     at(source.rotation, 3)});
    if (source.scale.size() == 3) scale = {at(source.scale, 0), at(source.scale, 1), at(source.scale, 2)};
    if (position != Vector3::Zero()) object.Members().Set("position", List(position));
    if (rotation != Quaternion::Identity()) object.Members().Set("rotation", List(rotation));
    if (scale != Vector3::One()) object.Members().Set("scale", List(scale));
  }

  // ---- Surfaces

  Json MakeRenderer(const tinygltf::Node& node) {
    // `meshes_` has its entries from AddMesh by now, at the same indices as the file.
    const MadeMesh& mesh = At(meshes_, node.mesh, "mesh");
    Json materials = Json::Array();
    for (const tinygltf::Primitive& part : source_.meshes[static_cast<size_t>(node.mesh)].primitives) {
      // A part without a material still adds a null. The list then stays in step with the triangle
      // lists that AddPart makes, one for each part.
      materials.Elements().Add(part.material < 0 ? Json()
                                                 : ReferTo(At(materials_, part.material, "material")));
    }
    Json fields = Json::Object({{"materials", materials}, {"sharedMesh", ReferTo(mesh.name)}});
    if (node.skin < 0) return MakeComponent<engine::MeshRenderer>(fields);
    Json bones = Json::Array();
    const tinygltf::Skin& skin = At(source_.skins, node.skin, "skin");
    for (const int joint : skin.joints) bones.Elements().Add(PlaceOf(joint));
    // `mesh.bones` is the highest bone index in use plus one. With fewer joints, some vertices
    // would refer to bones that the renderer doesn't have.
    if (bones.Elements().Size() < mesh.bones) throw std::runtime_error("a skin has too few bones");
    fields.Members().Set("bones", bones);
    fields.Members().Set("localBounds", mesh.bounds);
    return MakeComponent<engine::SkinnedMeshRenderer>(fields);
  }

  // Refers to a bone by its child indices from the model's root. A node that NameNodes didn't
  // reach has no such place and can't be a bone.
  Json PlaceOf(int node) const {
    const Json& place = At(nodes_, node, "node").place;
    if (place.IsNull()) throw std::runtime_error("a bone lies outside the scene");
    return Json::Object({{"object", place}});
  }

  template <class T>
  static Json MakeComponent(const Json& fields) {
    return Json::Object({{"type", TypeOf<T>().GetName()}, {"fields", fields}});
  }

  // Joins the parts of a mesh into one MeshData and creates two assets: the record and a text with
  // the data. Both have the same name and differ in their kind.
  void AddMesh(const tinygltf::Mesh& source) {
    MeshData data;
    size_t bones = 0;
    for (const tinygltf::Primitive& part : source.primitives) AddPart(part, data);
    for (const MeshData::Influence& influence : data.influences) {
      // Bones count from 0, so a highest index of 5 means that 6 bones are needed.
      for (const uint16_t bone : influence.bones) bones = std::max<size_t>(bones, bone + 1u);
    }
    AddBindPoses(source, data, bones);
    data.Check();
    const std::string name = Full(names_.Make(source.name, "Mesh"));
    const auto bounds = engine::Bounds::Around(data.vertices);
    const Json box = Json::Object({{"center", List(bounds.center)}, {"size", List(bounds.size)}});
    AddRecord<engine::Mesh>(name,
                            Json::Object({{"name", source.name}, {"bounds", box}, {"data", ReferTo(name)}}));
    assets_.push_back({ContentKind::Text, name, engine::WriteMesh(data)});
    // Added for each mesh, in the order of the file, as MakeRenderer finds it by the glTF index.
    meshes_.push_back({name, box, bones});
  }

  // Appends the vertices of one part to the shared lists and adds a triangle list for it. The
  // vertex lists that are in use must have equal lengths afterwards.
  void AddPart(const tinygltf::Primitive& part, MeshData& data) const {
    // tinygltf gives -1 if the file names no mode, and glTF's default is triangles.
    if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1)
      throw std::runtime_error("a mesh has lines or strips; only triangles can be used");
    const auto attribute = [&](const char* name) {
      const auto found = part.attributes.find(name);
      return found == part.attributes.end() ? -1 : found->second;
    };
    // Number of vertices from earlier parts. It must be taken before the positions are added, as
    // it is also the offset for this part's bones and indices.
    const size_t first = data.vertices.size();
    const auto positions = ReadNumbers(source_, attribute("POSITION"), 3);
    const size_t count = positions.size() / 3;
    // Adds one kind of vertex data, such as normals. If only some parts of the mesh have it, the other parts
    // get defaults.
    const auto add = [&](const char* name, size_t width, auto& list, auto&& make) {
      const int accessor = attribute(name);
      if (accessor < 0 && list.empty()) return;
      // Fills up for earlier parts that lacked this data. If the first part has 100 vertices
      // without normals and the second has 50 with them, the list grows to 100 here and to 150
      // below.
      list.resize(first);
      // Missing data is read as zeros and still goes through `make`, so a missing texture
      // coordinate becomes (0, 1).
      const std::vector<float> numbers =
          accessor < 0 ? std::vector<float>(count * width) : ReadNumbers(source_, accessor, width);
      if (numbers.size() != count * width) throw std::runtime_error("a mesh has lists of different lengths");
      for (size_t i = 0; i < count; ++i) list.push_back(make(&numbers[i * width]));
    };
    const auto direction = [](const float* v) { return Mirrored(Vector3{v[0], v[1], v[2]}); };
    // In glTF pictures begin at the top, in the engine at the bottom.
    const auto place = [](const float* v) { return Vector2{v[0], 1 - v[1]}; };
    add("POSITION", 3, data.vertices, direction);
    add("NORMAL", 3, data.normals, direction);
    add("TEXCOORD_0", 2, data.uv, place);
    add("TEXCOORD_1", 2, data.uv2, place);
    add("WEIGHTS_0", 4, data.influences, [](const float* v) {
      // Scales the weights to a sum of 1: (2, 1, 1, 0) becomes (0.5, 0.25, 0.25, 0). If the sum is
      // 0, they become 0 instead of being divided by it.
      const float sum = v[0] + v[1] + v[2] + v[3];
      const float factor = sum > 0 ? 1 / sum : 0;
      return MeshData::Influence{{}, {v[0] * factor, v[1] * factor, v[2] * factor, v[3] * factor}};
    });
    // Bones are stored in the influences, which only exist if this part or an earlier one has
    // weights. The list then already covers this part's vertices.
    if (attribute("JOINTS_0") >= 0 && !data.influences.empty()) {
      const auto joints = ReadNumbers(source_, attribute("JOINTS_0"), 4);
      if (joints.size() != count * 4) throw std::runtime_error("a mesh has lists of different lengths");
      for (size_t i = 0; i < joints.size(); ++i) {
        // Written as a negation so that NaN is refused too. The conversion to 16 bits below needs
        // a number in this range.
        if (!(joints[i] >= 0 && joints[i] <= 0xffff))
          throw std::runtime_error("a mesh names a bone that can't be");
        // Four numbers belong to a vertex: number 6 is slot 2 of the part's vertex 1.
        data.influences[first + i / 4].bones[i % 4] = static_cast<uint16_t>(joints[i]);
      }
    }
    std::vector<uint32_t>& triangles = data.triangles.emplace_back();
    if (part.indices >= 0) {
      triangles = ReadIndices(source_, part.indices);
    } else {
      // Without indices, the vertices form triangles in the order in which they are stored.
      for (uint32_t i = 0; i < count; ++i) triangles.push_back(i);
    }
    for (uint32_t& index : triangles) {
      // Indices count from the part's own first vertex, so they are checked against `count` before
      // the offset is added. With 100 earlier vertices, index 3 becomes 103.
      if (index >= count) throw std::runtime_error(Format("a mesh has no vertex {0}", index));
      index += static_cast<uint32_t>(first);
    }
    // In glTF front faces are counterclockwise, in the engine clockwise.
    for (size_t i = 2; i < triangles.size(); i += 3) std::swap(triangles[i - 1], triangles[i]);
  }

  // Takes the bind poses from the first skin that is used with this mesh.
  void AddBindPoses(const tinygltf::Mesh& mesh, MeshData& data, size_t bones) const {
    if (bones == 0) return;
    // Gives each bone a default pose, which remains if no skin supplies matrices.
    data.bindPoses.resize(bones);
    for (const tinygltf::Node& node : source_.nodes) {
      // Compares addresses, so `mesh` must be the element of `source_.meshes` itself; a copy would
      // never match.
      if (node.mesh < 0 || node.skin < 0 || &At(source_.meshes, node.mesh, "mesh") != &mesh) continue;
      const int accessor = At(source_.skins, node.skin, "skin").inverseBindMatrices;
      if (accessor < 0) return;
      const auto numbers = ReadNumbers(source_, accessor, 16);
      // A skin may have more matrices than the mesh uses bones. The list grows for them but never
      // gets shorter than `bones`.
      data.bindPoses.resize(std::max(bones, numbers.size() / 16));
      for (size_t i = 0; i < numbers.size() / 16; ++i) {
        const float* const m = &numbers[i * 16];
        data.bindPoses[i] = Mirrored(
            Matrix{{m[0], m[1], m[2]}, {m[4], m[5], m[6]}, {m[8], m[9], m[10]}, {m[12], m[13], m[14]}});
      }
      return;
    }
  }

  void AddPicture(const tinygltf::Image& image) {
    // A picture in a separate file is already an asset.
    if (!image.uri.empty()) {
      // The asset is called like the file without folder and ending: "textures/Skin.png" gives
      // "Skin". The entry is needed even though no asset is made, as materials find pictures by
      // index.
      pictures_.push_back(std::filesystem::path(image.uri).stem().string());
      return;
    }
    const std::string name = Full(names_.Make(image.name, "Picture"));
    pictures_.push_back(name);
    // A picture without a buffer view has its bytes from KeepPicture.
    const std::string bytes = image.bufferView < 0 ? std::string(image.image.begin(), image.image.end())
                                                   : std::string(ReadView(source_, image.bufferView));
    for (ImportedAsset& asset : ImportPicture(bytes, name)) assets_.push_back(std::move(asset));
  }

  // Takes over the base color and its texture, and sets the render queue from the alpha mode.
  void AddMaterial(const tinygltf::Material& source) {
    const auto& look = source.pbrMetallicRoughness;
    Json color = Json::Array();
    for (const double part : look.baseColorFactor) color.Elements().Add(part);
    Json properties = Json::Object({{"_Color", color}});
    if (look.baseColorTexture.index >= 0) {
      const auto& texture = At(source_.textures, look.baseColorTexture.index, "texture");
      properties.Members().Set(
          "_MainTex", Json::Object({{"texture", ReferTo(At(pictures_, texture.source, "picture"))}}));
    }
    Json fields =
        Json::Object({{"name", source.name}, {"shader", ShaderFor(source)}, {"properties", properties}});
    if (source.alphaMode == "BLEND") fields.Members().Set("renderQueue", 3000);
    if (source.alphaMode == "MASK") {
      fields.Members().Set("renderQueue", 2450);
      properties.Members().Set("_Cutoff", source.alphaCutoff);
    }
    // Only the asset's name is made unique; the record's "name" field keeps what the model says.
    materials_.push_back(Full(names_.Make(source.name, "Material")));
    AddRecord<engine::Material>(materials_.back(), fields);
  }

  // Returns the custom property "shader", which modelling tools can set, or a default for the material.
  std::string ShaderFor(const tinygltf::Material& source) const {
    // The property wins over the alpha mode here, but the render queue in AddMaterial still
    // follows the alpha mode.
    if (source.extras.IsObject() && source.extras.Has("shader") && source.extras.Get("shader").IsString())
      return source.extras.Get("shader").Get<std::string>();
    if (source.alphaMode == "BLEND") return "Scene/Blended";
    if (source.alphaMode == "MASK") return "Scene/Cut";
    // A single skin in the model is enough for its other materials to get the character shader as
    // well, even those on meshes without bones.
    return source_.skins.empty() ? "Custom/QJ/MoblieDiffuseScene" : "Custom/Character/CharacterGearX";
  }

  template <class T>
  void AddRecord(const std::string& name, const Json& fields) {
    assets_.push_back(MakeRecord(TypeOf<T>(), name, fields));
  }

  // ---- Animations

  void AddClip(const tinygltf::Animation& source) {
    engine::ClipCurves curves;
    // Maps a node to its track in `curves.tracks`. glTF has separate channels for position,
    // rotation and scale, which are gathered in one track here. Indices are stored because the
    // vector may move its elements when it grows.
    std::map<int, size_t> tracks;
    float length = 0;
    for (const tinygltf::AnimationChannel& channel : source.channels) {
      // Morph weights have no counterpart in a track, which has only position, rotation and scale.
      if (channel.target_node < 0 || channel.target_path == "weights") continue;
      const auto& sampler = At(source.samplers, channel.sampler, "sampler");
      const auto [track, is_new] = tracks.try_emplace(channel.target_node, curves.tracks.size());
      if (is_new) curves.tracks.emplace_back().path = PathOf(channel.target_node);
      auto& bone = curves.tracks[track->second];
      const auto times = ReadNumbers(source_, sampler.input, 1);
      // The clip lasts until the latest last key of its channels.
      if (!times.empty()) length = std::max(length, times.back());
      const auto mirrored = [](const float* v) { return Mirrored(Vector3{v[0], v[1], v[2]}); };
      const auto plain = [](const float* v) { return Vector3{v[0], v[1], v[2]}; };
      const auto turn = [](const float* v) {
        // Mixing cubic keys number by number gives quaternions that aren't of unit length, so they
        // are normalized here, after the mixing.
        return Mirrored(Quaternion{v[0], v[1], v[2], v[3]}.Normalized());
      };
      if (channel.target_path == "translation")
        bone.position = ReadKeys<Vector3>(times, sampler, 3, mirrored);
      if (channel.target_path == "scale") bone.scale = ReadKeys<Vector3>(times, sampler, 3, plain);
      if (channel.target_path == "rotation") bone.rotation = ReadKeys<Quaternion>(times, sampler, 4, turn);
    }
    curves.Check();
    const std::string name = names_.Make(source.name, "Animation");
    AddRecord<engine::AnimationClip>(Full(name), Json::Object({{"name", name},
                                                               {"length", length},
                                                               {"frameRate", kFrameRate},
                                                               {"curves", ReferTo(Full(name))}}));
    assets_.push_back({ContentKind::Text, Full(name), engine::WriteCurves(curves)});
  }

  // Turns a sampler into keys. `width` is how many numbers a value has, 3 or 4, and `make`
  // converts them to the engine's type. Cubic curves are replaced by extra keys between their own.
  template <class T, class Make>
  engine::ClipCurves::Keys<T> ReadKeys(const std::vector<float>& times,
                                       const tinygltf::AnimationSampler& sampler, size_t width,
                                       Make&& make) const {
    const bool cubic = sampler.interpolation == "CUBICSPLINE";
    const auto numbers = ReadNumbers(source_, sampler.output, width);
    // A cubic key has three values, so 10 keys of width 4 need 120 numbers instead of 40.
    if (numbers.size() != times.size() * width * (cubic ? 3 : 1))
      throw std::runtime_error("an animation has more times than values, or fewer");
    engine::ClipCurves::Keys<T> keys;
    const auto add = [&](float time, const float* value) {
      keys.times.push_back(time);
      keys.values.push_back(make(value));
    };
    for (size_t i = 0; i < times.size(); ++i) {
      // A cubic key consists of incoming slope, value and outgoing slope.
      const float* const value = &numbers[i * width * (cubic ? 3 : 1) + (cubic ? width : 0)];
      // Repeats the previous value at the new time, so that it holds until there and then jumps.
      // Values A at 0 and B at 1 give the keys A at 0, A at 1 and B at 1.
      if (i > 0 && sampler.interpolation == "STEP") add(times[i], value - width);
      add(times[i], value);
      // The other modes need no keys in between, and the last key has no successor.
      if (!cubic || i + 1 == times.size()) continue;
      const float span = times[i + 1] - times[i];
      const float* const next = value + 3 * width;
      // A span of 0.5 seconds gives 15 steps and thus 14 extra keys. The limits keep the
      // conversion to int in range and the number of keys bounded; a span of 0 gives one step and
      // no extra key.
      const int steps = static_cast<int>(std::clamp(span * kFrameRate, 1.0f, 10'000.0f));
      // Leaves out both ends, as the keys themselves are added there.
      for (int step = 1; step < steps; ++step) {
        const float t = static_cast<float>(step) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
        std::array<float, 4> mixed{};
        for (size_t k = 0; k < width; ++k) {
          // Cubic Hermite curve through both values. The slopes are per second, hence the factor
          // `span`. `value[width + k]` is the outgoing slope of this key and `(next - width)[k]`
          // the incoming one of the next. Halfway, the values count 0.5 each and the slopes 0.125
          // and -0.125 times the span.
          mixed[k] = (2 * t3 - 3 * t2 + 1) * value[k] + (t3 - 2 * t2 + t) * span * value[width + k] +
                     (3 * t2 - 2 * t3) * next[k] + (t3 - t2) * span * (next - width)[k];
        }
        // The numbers are mixed in glTF's coordinates; `make` mirrors the result.
        add(times[i] + t * span, mixed.data());
      }
    }
    return keys;
  }

  // What MakeRenderer needs to know of a finished mesh.
  struct MadeMesh {
    std::string name;
    Json bounds;
    // Highest bone index in use plus one, or 0 for a mesh without influences.
    size_t bones;
  };

  std::string name_;
  tinygltf::Model source_;
  std::vector<Node> nodes_;
  std::vector<int> roots_;
  // Shared by pictures, materials, meshes and animations, so that their assets can't get the same
  // name.
  Names names_;
  std::vector<std::string> pictures_;
  std::vector<std::string> materials_;
  std::vector<MadeMesh> meshes_;
  std::vector<ImportedAsset> assets_;
};

}  // namespace

std::vector<ImportedAsset> ImportModel(const std::string& bytes, const std::filesystem::path& folder,
                                       const std::string& name) {
  return Model(bytes, folder.string(), name).Run();
}

}  // namespace packer
