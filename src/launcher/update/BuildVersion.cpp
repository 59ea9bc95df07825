/*
 * Turns a version file, local or from a server, into texts that the updater can compare.
 * `ProcessContent` collects the XML attributes in `info`, from which `BuildVersionInfo::Read`
 * picks the known ones. The time stamp isn't parsed along the way, so a malformed one throws only
 * in `GetTimeStamp`.
 */
#include "launcher/update/BuildVersion.h"

#include <pugixml.hpp>
#include <stdexcept>

#include "launcher/files/ResourceUtil.h"
#include "launcher/update/PatchServer.h"

namespace VTPackSystem {
namespace {

using engine::Json;

Json Attributes(const pugi::xml_node& element) {
  Json members = Json::Object();
  for (const pugi::xml_attribute& attribute : element.attributes())
    members.Members().Set(attribute.name(), attribute.value());
  return members;
}

}  // namespace

BuildVersionInfo BuildVersionInfo::Read(const Json& info) {
  const auto text = [&info](const char* name) {
    const Json& value = info[name];
    return value.IsString() ? value.String() : std::string();
  };
  // The values go to the fields by position. All are texts, so the compiler wouldn't notice two in
  // the wrong order.
  BuildVersionInfo read{text("Time"),         text("TimeStamp"),    text("MainVersion"),
                        text("FullVersion"),  text("Lang"),         text("UpdateZipName"),
                        text("UpdateZipLen"), text("UpdateZipMD5"), text("PackageMode"),
                        std::nullopt,         text("filelistMD5"),  text("sceneMD5")};
  // `text` gives an empty text for a missing attribute too, but here empty means all folders and
  // missing means none.
  if (info["UpdateZipFolders"].IsString()) read.UpdateZipFolders = text("UpdateZipFolders");
  return read;
}

int64_t BuildVersionInfo::GetTimeStamp() const {
  return TimeStamp.empty() ? 0 : engine::ParseInt64(TimeStamp);
}

std::array<std::string, 2> BuildVersionInfo::GetMainParts() const {
  const size_t dot = MainVersion.find('.');
  if (dot == MainVersion.npos) return {MainVersion, {}};
  // For "1.4.0" the dots are at 1 and 3, which gives "4". For "1.4" the second search returns
  // `npos`; the length is then huge, and `substr` stops at the end.
  return {MainVersion.substr(0, dot), MainVersion.substr(dot + 1, MainVersion.find('.', dot + 1) - dot - 1)};
}

BuildVersion::BuildVersion(const std::string& path, const std::string& remoteUrl)
    : WebRequestFile(path, launcher::PatchServer::AddTimeStamp(ResourceUtil::CombineUrl({remoteUrl, path}))) {
}

void BuildVersion::ProcessContent() {
  pugi::xml_document document;
  // By default pugixml doesn't expand entities that a file defines, so a small file can't grow to a huge
  // text.
  const pugi::xml_parse_result result = document.load_buffer(fileContent.data(), fileContent.size());
  // pugixml keeps what it parsed before an error, so a truncated file could otherwise pass with
  // attributes missing.
  if (!result) throw std::runtime_error(result.description());
  for (const pugi::xml_node& element : document.document_element().children()) {
    // Attributes of a childless element go directly into `info`. An element with children becomes
    // a list under its own name, without its own attributes.
    if (!element.first_child()) {
      const Json attributes = Attributes(element);
      for (const auto& [name, value] : attributes.Members()) info.Members().Set(name, value);
      continue;
    }
    Json list = Json::Array();
    for (const pugi::xml_node& item : element.children()) list.Elements().Add(Attributes(item));
    info.Members().Set(element.name(), list);
  }
  const BuildVersionInfo read = BuildVersionInfo::Read(info);
  // Rejects an invalid package mode now. Once installed, it would make every later start fail.
  if (!read.PackageMode.empty()) engine::ParseInt32(read.PackageMode);
  versionInfo = read;
}

}  // namespace VTPackSystem
