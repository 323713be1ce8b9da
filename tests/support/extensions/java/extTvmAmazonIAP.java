package com.ideaworks3d.marmalade.extTvmAmazonIAP;

import stage.Stage;

public class extTvmAmazonIAP {
    public static extTvmAmazonIAP m_Activity = new extTvmAmazonIAP();

    public void extTvmAmazonIAPRequestPayment(String a) { Stage.called(a); }
    public void extTvmAmazonIAPRequestProductData(String[] a, int b) { Stage.called(a, b); }

    public native void extTvmAmazonIAPAppPurchaseSuccessCallback(String a);
    public native void extTvmAmazonIAPAppPurchaseFailCallback(String a, int b);
    public native void extTvmAmazonIAPAppProductDataCallback(amazoninappbilling.TvmAmazonPurchasingListener.TvmProductData[] a, int b);
}
