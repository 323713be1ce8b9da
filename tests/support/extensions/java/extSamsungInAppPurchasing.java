package com.ideaworks3d.marmalade.extSamsungInAppPurchasing;

import stage.Stage;

public class extSamsungInAppPurchasing {
    public int extSamsungInAppPurchasingInit(String a, boolean b) { return (int) Stage.number(a, b); }
    public void extSamsungInAppPurchasingTerminate() { Stage.called(); }
    public int extSamsungInAppPurchasingGetItemData(int a, int b) { return (int) Stage.number(a, b); }
    public int extSamsungInAppPurchasingEnumerateEntitlements(int a, int b) { return (int) Stage.number(a, b); }
    public int extSamsungInAppPurchasingPurchaseItem(String a) { return (int) Stage.number(a); }
    public void extSamsungInAppPurchasingSetDeveloperState(int a) { Stage.called(a); }

    public native void native_itemDataCallback(int a, com.samsung.android.sdk.iap.lib.vo.ItemVo b);
    public native void native_entitlementCallback(int a, com.samsung.android.sdk.iap.lib.vo.InboxVo b);
    public native void native_purchaseFinishedCallback(int a, com.samsung.android.sdk.iap.lib.vo.PurchaseVo b);
}
