// Qt's media plug-in draws videos through libraries that some editions of Windows lack, and no program that is linked
// to them starts there. AssetComposer only plays sounds, for which the plug-in calls none of these functions.

#include <windows.h>

#include <d3d9.h>
#include <dxva2api.h>
#include <evr.h>
#include <mfapi.h>
#include <mfidl.h>

STDAPI DXVA2CreateDirect3DDeviceManager9(UINT*, IDirect3DDeviceManager9**) {
    return E_NOTIMPL;
}

STDAPI MFCreateMediaType(IMFMediaType**) {
    return E_NOTIMPL;
}

STDAPI MFCreateVideoSampleFromSurface(IUnknown*, IMFSample**) {
    return E_NOTIMPL;
}

STDAPI MFFrameRateToAverageTimePerFrame(UINT32, UINT32, UINT64*) {
    return E_NOTIMPL;
}

STDAPI MFGetService(IUnknown*, REFGUID, REFIID, LPVOID*) {
    return E_NOTIMPL;
}
