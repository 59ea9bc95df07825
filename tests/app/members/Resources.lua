-- Resources, network and start. The test sets an object for each class that scripts get from the program.

assert(ResourceType.Effect == VTPackSystem.ResourceType.Effect)
assert(VersionCheckResult == VTPackSystem.VersionCheckResult)
assert(VersionFileInfo == VTPackSystem.VersionFileInfo)
assert(WebRequestFile == VTPackSystem.WebRequestFile)
do
  local file = WebRequestFile('nowhere')
  file:Reset()
  assert(file.Current == nil)
end
assert(HttpHelper.RequestUrl('file:///nowhere', 1).Result == nil)
assert(WebRequestFile.WebRequestGet('file:///nowhere').Result == nil)
do
  AppData.FileName = 'x'
  local name = AppData.FileName
  AppData.FileName = 'app.dat'
  assert(name == 'x')
end
assert(AppData.appDataInfo.buildChannel == nil)
assert(AppData.appDataInfo.channelID == nil)
assert(AppData.appDataInfo.orientation == nil)
assert(AppData.appDataInfo.defaultLang == nil)
do
  AppData.appDataInfo.defaultLang = 'en'
  local info = AppData.appDataInfo
  AppData.appDataInfo = AppDataInfo()
  assert(info.defaultLang == nil)
  assert(AppData.gameChannel == nil)
end
AppData.gameChannel = nil
GameConfig.gameVersion = GameConfig.GameVersionConfig()
GameConfig.gameVersion.main = '2'
assert(GameConfig.gameVersion.main == '2')
do
  local row = JsonTableHelper.NewJsonObject()
  row.main, row.full = '1.1', '1.1.1'
  GameConfig.gameVersion:ReadConfig(row)
  assert(GameConfig.gameVersion.full == '1.1.1')
end
do
  local R = VTPackSystem.ResourceUpdaterHelper
  R.extractProc[0] = 5
  R.extractProgress = {6}
  R.updateZipFileLen = 7
  assert(R.extractProc[0] == 5)
  assert(R.extractProgress[0] == 6)
  assert(R.updateZipFileLen == 7)
end
assert(filled(function(list)
  VTPackSystem.ResourceUpdaterHelper.AnalyzeVersionFileList(list, {}, {VersionFileInfo('a/b', 'b', 1, 'x')})
end, 1))
assert(launcher.Init ~= nil)
game:OnEventExecute(handler)
game:OnEventExecute('name')
message:SetAlpha(0.5)
assert(LogManager.Instance.EnableDebugLog)
assert(LogManager.Instance.SetFilterLogType)
assert(LogManager.Instance.EnableReporter)
do
  local array = JsonTableHelper.NewJsonArray()
  JsonTableHelper.ArrayInsert(array, 1)
  assert(tostring(JsonTableHelper.ArrayMap(array, function() return {a = {1, 2}} end)) == '[{"a":[1,2]}]')
end
do
  local object = JsonTableHelper.NewJsonObject()
  object.x = 1
  assert(tostring(JsonTableHelper.ObjectMap(object, function(l) return {l[0]} end)) == '[["x"]]')
end
do
  local loop = {}
  loop.loop = loop
  local array = JsonTableHelper.NewJsonArray()
  assert(raises(JsonTableHelper.ArrayInsert, array, loop))
end
DataTrackHelper.SMWithJsonArgs('event', JsonTableHelper.NewJsonObject())
