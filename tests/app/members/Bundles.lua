-- Loaded bundles. The test sets `bundle`, `map` and `wolf`.

assert(bundle.dependencies.Length == 0)
assert(bundle.loadingDepCount == 0)
assert(map.isSceneAssets == false)
assert(bundle.refABFile == nil)
assert(bundle.parentABFiles.Length == 0)
assert(bundle.abRequest == nil or bundle.abRequest.isDone ~= nil)
bundle.onBundleLoaded, bundle.onUnloaded = print, print
assert(bundle.onBundleLoaded == print)
assert(bundle.onUnloaded == print)
bundle.mainObject = wolf.gameObject
assert(bundle.mainObject == wolf.gameObject)
bundle.type = ResourceType.UI
map.scene = nil
assert(bundle.type == ResourceType.UI)
assert(map.scene == nil)
do
  local client = PomeloNet.PomeloClient('127.0.0.1', 1, PomeloNet.NetworkProtocol.Tcp, nil, 5)
  client.debugName, client.conv = 'x', 6
  client:Dispose()
  assert(client.debugName == 'x')
  assert(client.conv == 6)
end

-- Servers send the conversation id unsigned.
PomeloClientManager.conv = 4294967295
assert(PomeloClientManager.conv == -1)
PomeloClientManager.conv = -2147483648
assert(PomeloClientManager.conv == -2147483648)
assert(raises(function() PomeloClientManager.conv = 4294967296 end))
assert(raises(function() PomeloClientManager.conv = -2147483649 end))
