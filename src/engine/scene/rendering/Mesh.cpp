/*
 * Packs mesh data into bytes, unpacks it and checks it. A mesh gets its data in two ways:
 * `GetData` decodes the packed bytes on first use and keeps the result, and `SetData` takes lists
 * made by code. Both run the same check, so list lengths and indices fit afterwards. A failure is
 * logged in the first case and thrown to the caller in the second.
 */
#include "engine/scene/rendering/Mesh.h"

#include "engine/base/Log.h"
#include "engine/scene/ByteStream.h"

namespace engine {
namespace {

constexpr uint32_t kMeshMark = 0x3148534d;  // "MSH1"

}  // namespace

void MeshData::Check() const {
  const auto fits = [&](const auto& list, const char* what) {
    if (!list.empty() && list.size() != vertices.size())
      throw std::invalid_argument(Format("{0} {1} for {2} vertices", list.size(), what, vertices.size()));
  };
  fits(normals, "normals");
  fits(uv, "texture places");
  fits(uv2, "lightmap places");
  fits(colors, "colours");
  fits(influences, "bone weights");
  for (const Vector3& v : vertices) {
    // The sum is infinite or not a number as soon as one coordinate is, so one test covers all
    // three.
    if (!std::isfinite(v.x + v.y + v.z)) throw std::invalid_argument("a vertex is nowhere");
  }
  for (const auto& list : triangles) {
    if (list.size() % 3 != 0) throw std::invalid_argument("a triangle without three corners");
    for (const uint32_t index : list) {
      if (index >= vertices.size()) throw std::invalid_argument(Format("there is no vertex {0}", index));
    }
  }
  for (const Influence& influence : influences) {
    for (const uint16_t bone : influence.bones) {
      // Bone 0 is accepted even without bind poses, as unused places of an influence hold 0.
      if (bone != 0 && bone >= bindPoses.size())
        throw std::invalid_argument(Format("there is no bone {0}", bone));
    }
  }
}

// `ReadMesh` reads the lists in exactly this order, so both must change together.
std::string WriteMesh(const MeshData& data) {
  ByteWriter out;
  out.Write(kMeshMark);
  out.Write(data.vertices);
  out.Write(data.normals);
  out.Write(data.uv);
  out.Write(data.uv2);
  out.Write(data.colors);
  out.Write(data.influences);
  // The number of lists comes first, because the reader has to make room for them before it reads
  // each one.
  out.Write(static_cast<uint32_t>(data.triangles.size()));
  for (const auto& list : data.triangles) out.Write(list);
  out.Write(data.bindPoses);
  return out.Take();
}

MeshData ReadMesh(std::string_view bytes) {
  ByteReader in(bytes);
  if (in.Read<uint32_t>() != kMeshMark) throw std::runtime_error("this is no mesh");
  MeshData data;
  data.vertices = in.ReadList<Vector3>();
  data.normals = in.ReadList<Vector3>();
  data.uv = in.ReadList<Vector2>();
  data.uv2 = in.ReadList<Vector2>();
  data.colors = in.ReadList<Color>();
  data.influences = in.ReadList<MeshData::Influence>();
  data.triangles.resize(in.ReadCount());
  for (auto& list : data.triangles) list = in.ReadList<uint32_t>();
  data.bindPoses = in.ReadList<Matrix>();
  in.End();
  data.Check();
  return data;
}

void Mesh::Describe(TypeBuilder<Mesh>& type) {
  AddTypes<Bounds, TextAsset>();
  type.In("Engine").Base<Object>();
  type.Fields<&Mesh::name, &Mesh::bounds, &Mesh::data>();
  type.Properties<&Mesh::name, &Mesh::bounds>();
}

const MeshData& Mesh::GetData() const {
  if (!points_) {
    // The empty mesh is stored before decoding. If that throws, it stays, and later calls return
    // it without decoding and logging again.
    points_ = std::make_unique<MeshData>();
    try {
      if (data) *points_ = ReadMesh(data->GetText());
    } catch (const std::exception& error) {
      Log::Error("The mesh {0} cannot be used: {1}", name, error.what());
    }
  }
  return *points_;
}

void Mesh::SetData(MeshData made) {
  // Checking comes first, so that a throw leaves bounds, points and version as they were.
  made.Check();
  bounds = Bounds::Around(made.vertices);
  points_ = std::make_unique<MeshData>(std::move(made));
  ++version_;
}

}  // namespace engine
